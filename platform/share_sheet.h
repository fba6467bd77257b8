#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/draw.h"

namespace platform {

struct Share {
  std::string url = {}, subject = {}, text = {};
  engine::PicturePtr picture = nullptr;  // sent as "Image.png"
};
enum class ShareResult { Unknown, Shared, NotShared };

// The phone's sheet for sending something with another app.
class ShareSheet {
 public:
  // Answers when the player is back, if ever; the target names the chosen app when the phone tells.
  using Done = std::function<void(ShareResult result, const std::optional<std::string>& target)>;

  virtual ~ShareSheet() = default;
  virtual bool Exists() const = 0;                           // on this phone; without it no button leads there
  virtual std::optional<float> Cover() const { return {}; }  // share of the screen that it hides, when known
  virtual void Open(const Share& share, Done then) = 0;
};

// On a desktop, which has no such sheet: the picture is kept in the player's pictures folder and the text copied to the
// clipboard. `tell` shows the player what became of them. Shared means that all of it was written.
std::unique_ptr<ShareSheet> MakeShareSheet(std::function<void(const std::string& words)> tell);

}  // namespace platform
