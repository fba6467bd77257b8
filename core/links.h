#pragma once
#include <string>
#include <string_view>

namespace QV {

// The one door to everything outside the game: web pages, mail, other apps' shares. Refuses any other kind of link.
bool Open_Link(std::string_view url);

std::string Escape_Url(std::string_view text);  // for a query; blanks become %20

}  // namespace QV
