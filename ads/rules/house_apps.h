#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace QV::Policy {

// The catalogue of our other apps: "id|name|tagline|iOS link|Android link;…".
struct HouseApps {
  struct Entry {
    std::string Id;
    std::string Name;
    std::string Line;
    std::string IosUrl;
    std::string AndroidUrl;

    bool operator==(const Entry&) const = default;
  };

  static std::optional<std::vector<Entry>> TryParse(std::string_view text);
  static bool IsLink(std::string_view text);  // empty, or a web link
};

}  // namespace QV::Policy
