import { expect, type Page } from '@playwright/test';

/** Opens the profile tab, which says whose app this is. */
export async function seesOwnPage(page: Page, handle: string): Promise<void> {
  const tab = page.getByRole('tab', { name: 'Profile' });
  await expect(tab).toBeVisible();
  await expect(page.getByTestId('intro')).toHaveCount(0);
  // The bar may still be rising into its place; a key needs no place.
  await tab.press('Enter');
  await expect(page.getByText(handle, { exact: true })).toBeVisible();
}
