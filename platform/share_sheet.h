#pragma once
#include <functional>
#include <optional>
#include <string>

#include "engine/draw.h"

namespace platform {

struct Share {
  std::string url, subject, text;
  engine::PicturePtr picture = nullptr;  // sent as "Image.png"
};
enum class ShareResult { Unknown, Shared, NotShared };

// The phone's sheet for sending something with another app.
class ShareSheet {
 public:
  // Answers when the player is back, if ever; the target names the chosen app when the phone tells.
  using Done = std::function<void(ShareResult result, const std::optional<std::string>& target)>;

  virtual ~ShareSheet() = default;
  virtual bool Exists() const = 0;  // on this phone; without it no button leads there
  virtual void Open(const Share& share, Done then) = 0;
};

}  // namespace platform
