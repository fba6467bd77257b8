/*
 * Keeps the device's answers, the clipboard and the haptic patterns played, in state shared by the
 * whole program. The clipboard goes through the functions given to SetClipboardAccess, or to a
 * text kept here where one is not set.
 */
#include "engine/device.h"

#include <utility>

#include "engine/haptics.h"

namespace engine {
namespace {

struct Outside {
  std::string clipboard;
  ClipboardAccess shared;
  std::vector<int> shaken;
};
Outside& outside = *new Outside;

}  // namespace

Device& Device::Get() {
  static Device device;
  return device;
}

void SetClipboardAccess(ClipboardAccess access) { outside.shared = std::move(access); }
void SetClipboard(const std::string& text) {
  outside.shared.put ? outside.shared.put(text) : void(outside.clipboard = text);
}
std::string Clipboard() { return outside.shared.get ? outside.shared.get() : outside.clipboard; }

void Haptics::Play(int pattern) {
  constexpr std::size_t kRemembered = 1000;  // when nobody asks for them
  // Drops the oldest, so the latest 1000 remain.
  if (outside.shaken.size() == kRemembered) outside.shaken.erase(outside.shaken.begin());
  outside.shaken.push_back(pattern);
}
// Hands the list over and leaves an empty one.
std::vector<int> Haptics::TakePlayed() { return std::exchange(outside.shaken, {}); }

}  // namespace engine
