import type { Page } from 'playwright-core';

const EMAIL = 'newcomer@example.com';
export const BIRTHDAY = '01011990';

/** Drives the app as a user would. */
export class User {
  constructor(
    readonly page: Page,
    public email = EMAIL,
  ) {}

  /** While a screen slides in, the one below is still mounted. */
  private find = (id: string) => this.page.getByTestId(id).last();

  sees = (id: string) => this.find(id).waitFor();
  reads = (text: string) => this.page.getByText(text).last().waitFor();
  types = (id: string, text: string) => this.find(id).fill(text);

  async presses(...ids: string[]): Promise<void> {
    for (const id of ids) await this.find(id).click();
  }

  /** Waits until the transition to a screen has ended: the navigator refuses changes before that. */
  async arrivesAt(name: string): Promise<void> {
    await this.page.waitForFunction(
      (expected) => {
        const ids = [...document.querySelectorAll<HTMLElement>('[data-testid^="screen_"]')].map(
          (one) => one.dataset.testid,
        );
        return ids.filter((id) => /^screen_[A-Z_]+$/.test(id ?? '')).join() === expected;
      },
      `screen_${name}`,
      { timeout: 30_000 },
    );
  }

  async answers(id: string, text: string): Promise<void> {
    await this.types(id, text);
    await this.presses('next_button');
  }

  async givesEmail(email = this.email): Promise<void> {
    await this.find('phone_input').or(this.find('email_input')).waitFor();
    if (!(await this.find('email_input').isVisible())) {
      await this.page.getByText('Email', { exact: true }).click();
    }
    await this.answers('email_input', email);
  }

  /** Returns the newest code sent to this user. */
  async readsInbox(): Promise<string> {
    await this.sees('code_screen');
    const reply = await this.page.request.get('/inbox/state');
    const { codes }: { codes: Array<{ sentTo: string; code: string }> } = await reply.json();
    return codes.find(({ sentTo }) => sentTo === this.email)?.code ?? '';
  }

  /** Sets a flag of the service. Without a value, the app's default applies. */
  async setsFlag(name: string, value?: unknown): Promise<void> {
    await this.page.request.post('/inbox/flags', { data: { name, value } });
  }

  /** Logs in as a sample account and waits for the feed. The sample announcement would cover it. */
  async logsIn(username = 'courtyard_notes', { announcements = false } = {}): Promise<void> {
    this.email = `${username}@plenoro.example`;
    await this.setsFlag('enableAnnouncementModals', announcements);
    await this.page.goto('/');
    await this.presses('get_started_button', 'login_button');
    await this.givesEmail();
    await this.types('code_input', await this.readsInbox());
    await this.sees('screen_SPACE_FEED');
  }

  async beginsSignUp(url = '/'): Promise<void> {
    await this.page.goto(url);
    await this.presses('get_started_button', 'signup_button');
    await this.answers('birthday_input', BIRTHDAY);
    await this.givesEmail();
  }

  async signsUp(username: string): Promise<void> {
    await this.beginsSignUp();
    await this.types('code_input', await this.readsInbox());
    await this.types('name_input', 'Newcomer');
    await this.answers('username_input', username);
  }
}
