#pragma once
#include <span>
#include <string_view>

#include "engine/sound.h"

namespace QV {

struct NamedSound {
  std::string_view name;
  engine::ClipPtr clip;
};
std::span<const NamedSound> Sounds();  // made by code, each when first played

engine::ClipPtr Sound(std::string_view name);  // null: there is none of that name

}  // namespace QV
