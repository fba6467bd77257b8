#include "core/links.h"

#include <algorithm>
#include <cctype>
#include <iterator>

#include "base/numbers.h"
#include "core/reliability.h"
#include "platform/device.h"
#include "platform/services.h"

namespace QV {

bool Open_Link(std::string_view url) {
  constexpr std::string_view kKinds[] = {"http", "https", "mailto", "sms", "whatsapp"};
  const std::string kind = Policy::Lower(url.substr(0, std::min(url.find(':'), url.size())));
  const bool plain = std::ranges::all_of(url, [](char c) { return c > ' ' && c != 127; });
  if (!plain || url.size() <= kind.size() || std::ranges::count(kKinds, kind) == 0) {
    QVReliability::Report("Open_Link", "refused a link of the kind '" + kind.substr(0, 20) + "'");
    return false;
  }
  platform::Services::Get().device->OpenLink(std::string(url));
  return true;
}

std::string Escape_Url(std::string_view text) {
  constexpr std::string_view kDigits = "0123456789ABCDEF";
  std::string escaped;
  for (const char c : text) {
    const auto byte = static_cast<unsigned char>(c);
    if (std::isalnum(byte) || c == '-' || c == '_' || c == '.' || c == '~')
      escaped += c;
    else
      escaped += {'%', kDigits[byte >> 4], kDigits[byte & 15]};
  }
  return escaped;
}

}  // namespace QV
