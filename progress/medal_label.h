#pragma once
#include <string_view>

#include "engine/ref.h"

namespace engine {
class Text;
}

namespace QV {

class QVPreferences;

// The preferred text where the label has room for it, else the shorter one.
void Set_Medal_Label(engine::Ref<engine::Text> label, std::string_view preferred, std::string_view fallback);
void Show_Next_Medal(const engine::Ref<QVPreferences>& state, engine::Ref<engine::Text> label);

}  // namespace QV
