#include "engine/device.h"

#include <string_view>
#include <utility>

#include "engine/haptics.h"

namespace engine {
namespace {

struct Outside {
  std::string opened, clipboard;
  std::function<void(const std::string&)> open;
  ClipboardAccess shared;
  std::vector<int> shaken;
};
Outside& outside = *new Outside;

// Schemes are compared in lower case.
bool MayOpen(std::string_view url) {
  std::string scheme(url.substr(0, url.find(':')));
  for (char& c : scheme)
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  for (const std::string_view allowed : {"http", "https", "mailto", "sms"})
    if (scheme == allowed && url.size() > scheme.size()) return true;
  return false;
}

}  // namespace

Device& Device::Get() {
  static Device device;
  return device;
}

bool OpenLink(const std::string& url) {
  if (!MayOpen(url)) return false;
  outside.opened = url;
  if (outside.open) outside.open(url);
  return true;
}

void SetLinkOpener(std::function<void(const std::string& url)> open) { outside.open = std::move(open); }
std::string TakeOpenedLink() { return std::exchange(outside.opened, {}); }
void SetClipboardAccess(ClipboardAccess access) { outside.shared = std::move(access); }
void SetClipboard(const std::string& text) {
  outside.shared.put ? outside.shared.put(text) : void(outside.clipboard = text);
}
std::string Clipboard() { return outside.shared.get ? outside.shared.get() : outside.clipboard; }

void Haptics::Play(int pattern) {
  constexpr std::size_t kRemembered = 1000;  // when nobody asks for them
  if (outside.shaken.size() == kRemembered) outside.shaken.erase(outside.shaken.begin());
  outside.shaken.push_back(pattern);
}
std::vector<int> Haptics::TakePlayed() { return std::exchange(outside.shaken, {}); }

}  // namespace engine
