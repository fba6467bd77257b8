#include "menu/views/announce_view.h"

#include "core/widgets.h"

namespace QV {
namespace {

constexpr engine::Vec2 kAt{0, 905}, kPill{660, 112};
constexpr float kMargins = 144;

}  // namespace

Ref<engine::Object> QV_Announce_View::Make() {
  return engine::Object::Build("Announce_View", {}, [](engine::Object& root) {
    root.add<engine::Canvas>(engine::Stack::Toast, 1);
    auto& look = root.add<QVLightDarkModeController>();
    auto& view = root.add<QV_Announce_View>();
    const Widgets all(root, look);
    engine::Object& pill = all.Plate("Pill", kAt, kPill, Widgets::Ink::Ink).object();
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

}  // namespace QV
