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

  waitFor = (id: string) => this.find(id).waitFor();
  waitForText = (text: string) => this.page.getByText(text).last().waitFor();
  fill = (id: string, text: string) => this.find(id).fill(text);

  async press(...ids: string[]): Promise<void> {
    for (const id of ids) await this.find(id).click();
  }

  /** Waits until the transition to a screen has ended: the navigator refuses changes before that. */
  async waitForScreen(name: string): Promise<void> {
    await this.page.waitForFunction(
      (expected) => {
        const ids = [...document.querySelectorAll<HTMLElement>('[data-testid^="screen_"]')].map(
          (element) => element.dataset.testid,
        );
        return ids.filter((id) => /^screen_[A-Z_]+$/.test(id ?? '')).join() === expected;
      },
      `screen_${name}`,
      { timeout: 30_000 },
    );
  }

  async submitField(id: string, text: string): Promise<void> {
    await this.fill(id, text);
    await this.press('next_button');
  }

  async submitEmail(email = this.email): Promise<void> {
    await this.find('phone_input').or(this.find('email_input')).waitFor();
    if (!(await this.find('email_input').isVisible())) {
      await this.page.getByText('Email', { exact: true }).click();
    }
    await this.submitField('email_input', email);
  }

  /** Returns the newest code sent to this user. */
  async readCode(): Promise<string> {
    await this.waitFor('code_screen');
    const response = await this.page.request.get('/inbox/state');
    const { codes }: { codes: Array<{ sentTo: string; code: string }> } = await response.json();
    return codes.find(({ sentTo }) => sentTo === this.email)?.code ?? '';
  }

  /** Sets a flag of the service. Without a value, the app's default applies. */
  async setFlag(name: string, value?: unknown): Promise<void> {
    await this.page.request.post('/inbox/flags', { data: { name, value } });
  }

  /** Logs in as a sample account and waits for the feed. The sample announcement would cover it. */
  async logIn(username = 'courtyard_notes', { announcements = false } = {}): Promise<void> {
    this.email = `${username}@plenoro.example`;
    await this.setFlag('enableAnnouncementModals', announcements);
    await this.page.goto('/');
    await this.press('get_started_button', 'login_button');
    await this.submitEmail();
    await this.fill('code_input', await this.readCode());
    await this.waitFor('screen_SPACE_FEED');
  }

  /** Follows a link to a space, which opens a feed of that one space. */
  async openSpace(spaceID: string): Promise<void> {
    const link = new URL(`/space/${spaceID}`, this.page.url()).href;
    await this.page.goto(`/?link=${encodeURIComponent(link)}`);
    await this.waitFor('screen_SINGLETON_SPACE_FEED');
  }

  async beginSignUp(url = '/'): Promise<void> {
    await this.page.goto(url);
    await this.press('get_started_button', 'signup_button');
    await this.submitField('birthday_input', BIRTHDAY);
    await this.submitEmail();
  }

  async signUp(username: string): Promise<void> {
    await this.beginSignUp();
    await this.fill('code_input', await this.readCode());
    await this.fill('name_input', 'Newcomer');
    await this.submitField('username_input', username);
  }
}
