#include "progress/medal_label.h"

#include <algorithm>

#include "base/numbers.h"
#include "core/preferences.h"
#include "engine/guard.h"
#include "engine/interface.h"
#include "engine/text.h"
#include "progress/phoenix.h"
#include "progress/rules/medals.h"

namespace QV {

using namespace Policy;
using engine::Guard;

namespace {

constexpr float kMedalLabelRoom = 0.8f;  // of the label's width

bool FitsMedalLabel(const engine::Text& label, std::string_view text) {
  const auto rect = label.object().find<engine::Rect>();
  const float width = rect ? rect->size().x : 0;
  if (width <= 0) return true;
  const engine::TextStyle& style = label.style;
  const bool shrinks = style.auto_size && style.max_size > 0 && style.min_size > 0;  // it is measured at its largest
  const float scale = shrinks ? std::min(1.0f, style.min_size / style.max_size) : 1;
  return scale * label.PreferredWidth(text) <= kMedalLabelRoom * width;
}

}  // namespace

void Set_Medal_Label(engine::Ref<engine::Text> label, std::string_view preferred, std::string_view fallback) {
  if (!label) return;
  const bool fits =
      !preferred.empty() && Guard("Set_Medal_Label", false, [&] { return FitsMedalLabel(*label, preferred); });
  label->set_text(fits ? preferred : fallback);
}

void Show_Next_Medal(const engine::Ref<QVPreferences>& state, engine::Ref<engine::Text> label) {
  constexpr int kCountsDownFrom = 10;
  const int medal = state->Next_Medal_Level();
  if (medal < 1) return label->set_text("ALL MEDALS");
  const int at = QVPhoenix::Shown_Level(state, medal);
  const int left = std::max(at - QVPhoenix::Shown_Level(state, state->current_level), 0);
  if (left <= kCountsDownFrom)
    Set_Medal_Label(label, MedalLabel::Countdown(left, medal), Text(left) + " TO MEDAL");
  else
    Set_Medal_Label(label, MedalLabel::Held(medal, at), "MEDAL AT " + Text(at));
}

}  // namespace QV
