#include "ads/rules/house_apps.h"

#include <algorithm>

#include "base/numbers.h"

namespace QV::Policy {
namespace {

constexpr std::size_t kMostApps = 40, kLongestId = 12;

}  // namespace

bool HouseApps::IsLink(std::string_view text) {
  const std::string start = Lower(text.substr(0, 8));
  return text.empty() || start.starts_with("http://") || start == "https://";
}

std::optional<std::vector<HouseApps::Entry>> HouseApps::TryParse(std::string_view text) {
  std::vector<Entry> apps;
  for (const std::string& piece : Split(text, ';')) {
    if (Trim(piece).empty()) continue;
    std::vector<std::string> fields = Split(piece, '|');
    if (fields.size() < 3) return std::nullopt;
    fields.resize(5);
    for (std::string& field : fields) field = std::string(Trim(field));
    Entry app{fields[0], fields[1].empty() ? fields[0] : fields[1], fields[2], fields[3], fields[4]};
    if (app.Id.empty() || Characters(app.Id) > kLongestId || !IsLink(app.IosUrl) || !IsLink(app.AndroidUrl))
      return std::nullopt;
    if (std::ranges::find(apps, app.Id, &Entry::Id) != apps.end()) return std::nullopt;
    apps.push_back(std::move(app));
    if (apps.size() > kMostApps) return std::nullopt;
  }
  if (apps.empty()) return std::nullopt;
  return apps;
}

}  // namespace QV::Policy
