/*
 * Checks values against their enciphered form in the store, so that files written by other
 * installs stay readable. ZSecurePrefs enciphers names as well as values, which is why the tests
 * look in the store under enciphered names. Any change to the cipher, the secrets or the number
 * format would make saved games unreadable, and the fixed texts here would show it.
 */
#include "core/secure_prefs.h"

#include <gtest/gtest.h>

#include "engine/store.h"
#include "tests/phone.h"

namespace QV {
namespace {

class SecurePrefs : public testing::Test {
 protected:
  void SetUp() override {
    engine::Store::Get().Open("");
    ZSecurePrefs::Initialize("Tr8Kp3Wm6Zx1Bn9Qc", "a1S5l5L2w2P8h7I1q3");
  }
  // Goes round ZSecurePrefs and puts a text straight into the store, as if another install had
  // left it there.
  void Put(const char* enciphered) { store.set(kDots, enciphered); }
  engine::Store& store = engine::Store::Get();
  static constexpr const char* kDots = "YTFCMmMzRDRlNUY2ZzdIOGk5eb/FCZfvFwI=";  // "dots"
};

TEST_F(SecurePrefs, KeepsTheFileFormatOfOtherInstalls) {
  ZSecurePrefs::SetInt("currentLevel", 31);
  ZSecurePrefs::SetString("dots", "");
  EXPECT_EQ(store.get("YTFCMmMzRDRlNUY2ZzdIOGk5h1u5wpPQmdxI5MqnKenQxA=="), "YTFCMmMzRDRlNUY2ZzdIOGk57Zoan2Lg0OQ=");
  EXPECT_EQ(store.get(kDots), "YTFCMmMzRDRlNUY2ZzdIOGk58okHiGLcHYQ=");
  // An empty value is still a value: the key exists and the fallback "none" is not used.
  EXPECT_TRUE(ZSecurePrefs::HasKey("dots"));
  EXPECT_EQ(ZSecurePrefs::GetString("dots", "none"), "");
  // Floats are written with seven digits, so 123456789 comes back as 123456800.
  ZSecurePrefs::SetFloat("dots", 123456789);
  EXPECT_EQ(store.get(kDots), "YTFCMmMzRDRlNUY2ZzdIOGk5MFxCeCq9vfaCURdCeXC2Uw==");
  EXPECT_EQ(ZSecurePrefs::GetFloat("dots"), 1.234568e8f);
}

TEST_F(SecurePrefs, ReadsWhatOthersWroteOrTheFallback) {
  EXPECT_EQ(ZSecurePrefs::GetInt("dots", -1), -1);
  Put("YTFCMmMzRDRlNUY2ZzdIOGk5XIPDdgza+8A=");  // "1,5"
  EXPECT_EQ(ZSecurePrefs::GetFloat("dots", 9), 1.5f);
  // A single comma is read as the decimal point, but a comma and a point together are not a
  // number, so the fallback 9 comes back.
  Put("YTFCMmMzRDRlNUY2ZzdIOGk5QSkIuza4SOg=");  // "1,234.5"
  EXPECT_EQ(ZSecurePrefs::GetFloat("dots", 9), 9);
  Put("5");  // never enciphered
  EXPECT_EQ(ZSecurePrefs::GetInt("dots"), 5);
}

TEST_F(SecurePrefs, HidesWhatWasWrittenUnderOtherSecretsAndWritesNothingAfterAReset) {
  ZSecurePrefs::SetInt("dots", 3);
  // With another second secret the stored name no longer matches, so the old entry counts as
  // absent.
  ZSecurePrefs::Initialize("Tr8Kp3Wm6Zx1Bn9Qc", "another_long_salt");
  EXPECT_FALSE(ZSecurePrefs::HasKey("dots"));
  ZSecurePrefs::Resetting = true;
  ZSecurePrefs::SetInt("dots", 4);
  // The flag is static and would otherwise silence the writes of later tests.
  ZSecurePrefs::Resetting = false;
  EXPECT_FALSE(ZSecurePrefs::HasKey("dots"));
}

TEST(StoreFile, ShowsNoReadableKey) {
  Phone phone;
  phone.Launch(Phone::kToMenu);
  phone.Quit();
  const std::string file = phone.File();
  // Shows that the game has really been saved; in an empty file the search below would find
  // nothing and prove nothing.
  EXPECT_GT(file.size(), 3000u);
  for (const char* word : {"currentLevel", "install", "dots", "streak", "2026"})
    EXPECT_EQ(file.find(word), std::string::npos) << word;
}

}  // namespace
}  // namespace QV
