#include "menu/views/announce_view.h"

namespace QV {
namespace {

constexpr float kHigh = 112, kLine = 60, kMargins = 144;

}  // namespace

Ref<engine::Object> QV_Announce_View::Make() {
  return engine::Object::Build("Announce_View", {}, [](engine::Object& root) {
    root.add<engine::Canvas>(engine::Stack::Toast, 1);
    auto& look = root.add<QVLightDarkModeController>();
    auto& view = root.add<QV_Announce_View>();
    const Widgets all(root, look);
    view.place = PassingWords::Make(all.Below(root));
    engine::Object& pill = all.Under(view.place->object()).Plate("Pill", {}, {0, kHigh}, Widgets::Ink::Ink).object();
    auto& words = all.Under(pill).Words("Words", "", {}, Theme::Type::Row, Widgets::Ink::Ground);
    view.parent_view = root;
    view.card_view = pill;
    view.announceText = words;
    auto& fitted = pill.add<SetPromoWidth>();
    fitted.text_label = words;
    fitted.rectT = pill.find<engine::Rect>();
    fitted.pref_width = kMargins;
  });
}

void QV_Announce_View::Say(std::string_view words) {
  const std::string lines = PassingWords::In_Room(words);
  announceText->set_text(lines);
  const float more = announceText->PreferredHeight(lines, 0) - kLine;
  const auto pill = card_view->find<engine::Rect>();
  pill->set_size({pill->size().x, kHigh + more});
  place->Stand();
}

}  // namespace QV
