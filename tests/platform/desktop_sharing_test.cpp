// Sharing on a desktop: a picture in the player's folder, the words on the clipboard.
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/app.h"
#include "engine/device.h"
#include "platform/share_sheet.h"
#include "tests/scratch.h"

namespace platform {
namespace {

namespace fs = std::filesystem;

// Points the home and settings folders at scratch ones, so that the pictures land there. Members
// are built before the constructor's body runs, so before still reads the old environment, which
// the destructor puts back.
class DesktopSharing : public testing::Test {
 protected:
  DesktopSharing() {
    setenv("HOME", scratch.File("home").c_str(), 1);
    setenv("XDG_CONFIG_HOME", scratch.File("settings").c_str(), 1);
    fs::create_directories(scratch.File("settings"));
    // The home folder itself is not made here: the first test needs the share to create it, the
    // second puts a file in its place.
    std::ofstream(scratch.File("settings/user-dirs.dirs")) << "# mine\nXDG_PICTURES_DIR=\"$HOME/My Pictures\"\n";
    engine::App::Launch({.sound = false});
  }
  ~DesktopSharing() override {
    engine::App::Quit();
    for (const auto& [name, value] : before)
      value.empty() ? unsetenv(name.c_str()) : setenv(name.c_str(), value.c_str(), 1);
  }
  ShareResult Open(const Share& share) {
    ShareResult result = ShareResult::Unknown;
    sheet->Open(share, [&](ShareResult answer, const auto&) { result = answer; });
    // The answer may come some frames later; without one in these 300, five seconds of game time,
    // the result stays Unknown.
    for (int i = 0; i < 300; ++i) engine::App::Frame(1 / 60.0);
    return result;
  }
  std::vector<std::string> Kept() const {
    std::vector<std::string> files;
    // The iterator would throw for a missing folder, which here counts as no pictures.
    if (fs::is_directory(pictures))
      for (const auto& file : fs::directory_iterator(pictures)) files.push_back(file.path().filename());
    return files;
  }
  static std::string Now(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
  }

  const std::map<std::string, std::string> before{{"HOME", Now("HOME")}, {"XDG_CONFIG_HOME", Now("XDG_CONFIG_HOME")}};
  const QV::Scratch scratch{"sharing"};
  const std::string pictures = scratch.File("home/My Pictures");
  std::string told;
  std::unique_ptr<ShareSheet> sheet = MakeShareSheet([this](const std::string& words) { told = words; });
  const Share share{"https://x.example/jj2", "", "Beat me!", engine::Picture::FromPixels(2, 2, {1, 2, 3, 4})};
};

TEST_F(DesktopSharing, KeepsEachPictureAndCopiesTheWords) {
  EXPECT_EQ(Open(share), ShareResult::Shared);
  EXPECT_EQ(Open(share), ShareResult::Shared);
  // The same picture shared twice must leave two files, not one written over.
  EXPECT_EQ(Kept().size(), 2u);
  EXPECT_EQ(engine::Clipboard(), "Beat me! https://x.example/jj2");
  EXPECT_EQ(told, "Saved in My Pictures.\nText copied.");
}

TEST_F(DesktopSharing, IsNoShareUnlessAllOfItWasWritten) {
  // This clipboard drops what is written and reads back other words, so a copy cannot be
  // confirmed.
  engine::SetClipboardAccess({[](const std::string&) {}, [] { return std::string("of another program"); }});
  EXPECT_EQ(Open(share), ShareResult::NotShared);
  EXPECT_EQ(Open({.text = "Beat me!"}), ShareResult::NotShared);
  engine::SetClipboardAccess({});
  // A failed share must not leave its picture behind.
  EXPECT_TRUE(Kept().empty());

  std::ofstream(scratch.File("home")) << "a file where the folder should be";
  EXPECT_EQ(Open(share), ShareResult::NotShared);
  EXPECT_EQ(told, "The picture\ncould not be saved");
}

}  // namespace
}  // namespace platform
