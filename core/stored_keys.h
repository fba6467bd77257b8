#pragma once
#include <string>
#include <vector>

namespace QV {

// Every key that ZSecurePrefs holds a value for; those that can't be read are left out. Not for every frame.
std::vector<std::string> Stored_Keys();

}  // namespace QV
