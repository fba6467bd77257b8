/*
 * Shares on a desktop without opening a sheet: text and link go to the clipboard, a picture to the
 * player's pictures folder. Open has Write do the work, tells the player how it went and answers
 * the caller 180 frames later, after a failure too. The helpers throw when they cannot go on, and
 * Open runs them under Guard with false as the fallback.
 */
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <utility>

#include "base/dates.h"
#include "base/numbers.h"
#include "engine/device.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "platform/manner.h"
#include "platform/share_sheet.h"

namespace platform {
namespace {

namespace fs = std::filesystem;

constexpr int kShown = 180;      // frames in which the player sees the picture and reads what became of it
constexpr float kCover = 0.05f;  // nothing hides the screen, but toasts want room above the picture

fs::path Home() {
  const char* home = std::getenv("HOME");
  // An empty HOME counts as none, or the paths built on it would be relative to the working
  // folder.
  if (!home || !*home) throw std::runtime_error("no home folder");
  return home;
}

// As the desktop's own settings name it: XDG_PICTURES_DIR="$HOME/Pictures"
fs::path PicturesFolder() {
  const char* settings = std::getenv("XDG_CONFIG_HOME");
  std::ifstream folders((settings && *settings ? fs::path(settings) : Home() / ".config") / "user-dirs.dirs");
  constexpr std::string_view kKey = "XDG_PICTURES_DIR=\"", kHome = "$HOME";
  for (std::string line; std::getline(folders, line);) {
    // The length check matters for a line that is nothing but the key: its opening quote would
    // pass for the closing one, and the length taken below would wrap round zero.
    if (!line.starts_with(kKey) || line.size() <= kKey.size() || line.back() != '"') continue;
    const std::string folder = line.substr(kKey.size(), line.size() - kKey.size() - 1);
    // With HOME=/home/me, the value $HOME/Images becomes /home/me/Images.
    if (folder.starts_with(kHome)) return Home().string() + folder.substr(kHome.size());
    if (folder.starts_with('/')) return folder;
  }
  // Also reached when the settings file is missing, as the loop then reads no line.
  return Home() / "Pictures";
}

// A folder that nobody else can look into; gone with this.
class PrivateFolder {
 public:
  PrivateFolder() {
    std::string name = fs::temp_directory_path() / "jj2-XXXXXX";
    // mkdtemp writes the real name over the six X in place, so it needs a string of its own that
    // it may change.
    if (!mkdtemp(name.data())) throw std::runtime_error("no temporary folder");
    folder_ = name;
  }
  ~PrivateFolder() {
    // Taking the error code keeps remove_all from throwing out of a destructor.
    std::error_code ignored;
    fs::remove_all(folder_, ignored);
  }
  // A copy would delete the folder while the other object still uses it.
  PrivateFolder(const PrivateFolder&) = delete;
  const fs::path& path() const { return folder_; }

 private:
  fs::path folder_;
};

// Under a name that is still free.
void KeepPicture(const fs::path& picture, const fs::path& folder) {
  fs::create_directories(folder);
  const std::string name = "jj 2 " + QV::Policy::FormatDate(engine::Clock::Local(), "yyyy-MM-dd HH.mm.ss");
  fs::path kept = folder / (name + ".png");
  // A second picture within the same second gets a name ending in " 2.png".
  for (int i = 2; fs::exists(kept); ++i) kept = folder / (name + " " + QV::Policy::Text(i) + ".png");
  std::error_code failed;
  if (fs::copy_file(picture, kept, failed)) return;
  // A partly written file is taken away again. If that fails too, the first failure is still the
  // one reported.
  std::error_code ignored;
  fs::remove(kept, ignored);
  throw std::runtime_error("cannot write " + kept.string() + ": " + failed.message());
}

bool Copy(const Share& share) {
  const std::string text = share.url.empty() ? share.text : share.text + " " + share.url;
  engine::SetClipboard(text);
  return engine::Clipboard() == text;
}

class DesktopSharing final : public ShareSheet {
 public:
  explicit DesktopSharing(std::function<void(const std::string&)> tell) : tell_(std::move(tell)) {}
  bool Exists() const override { return true; }
  std::optional<float> Cover() const override { return kCover; }

  void Open(const Share& share, Done then) override {
    const bool shared = engine::Guard("DesktopSharing.Open", false, [&] { return Write(share); });
    if (!shared) tell_(share.picture ? "The picture\ncould not be saved" : "The text\ncould not be copied");
    Manner{.frames = kShown}.Answer(
        [then = std::move(then), shared] { then(shared ? ShareResult::Shared : ShareResult::NotShared, "desktop"); });
  }

 private:
  // The picture stays only when the text was copied too.
  bool Write(const Share& share) {
    // tell_ returns nothing, so the comma supplies the true that && needs.
    if (!share.picture) return Copy(share) && (tell_("Text copied"), true);
    const PrivateFolder aside;
    const fs::path picture = aside.path() / "Image.png", folder = PicturesFolder();
    share.picture->SavePng(picture);
    // The picture lies only in the private folder so far, which goes on every way out. A failed
    // copy thus leaves nothing among the player's pictures.
    if (!Copy(share)) return false;
    KeepPicture(picture, folder);
    tell_("Saved in " + folder.filename().string() + ".\nText copied.");
    return true;
  }

  std::function<void(const std::string&)> tell_;
};

}  // namespace

std::unique_ptr<ShareSheet> MakeShareSheet(std::function<void(const std::string& words)> tell) {
  return std::make_unique<DesktopSharing>(std::move(tell));
}

}  // namespace platform
