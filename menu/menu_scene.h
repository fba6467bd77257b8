#pragma once
#include <string_view>
#include <utility>

namespace engine {
class Object;
}

namespace QV {

class MenuSettings;
class Widgets;

// Builds the menu scene. Registered as "Menu".
void Build_Menu_Scene();

// Between these heights, from the upper edge, the ball stands with what is written under it.
std::pair<float, float> Ball_And_Lines();

// A place that keeps its distance from the upper edge of every screen; its origin is the middle of the usual one.
engine::Object& Hung_From_Top(const Widgets& widgets, std::string_view name);
void Build_Settings(MenuSettings& settings, const Widgets& widgets);  // its panel, hidden

}  // namespace QV
