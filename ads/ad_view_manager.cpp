#include "ads/ad_view_manager.h"

#include "core/preferences.h"
#include "core/widgets.h"
#include "engine/interface.h"

namespace QV {
namespace {

constexpr float kStrip = 220;       // above the safe area's edge
constexpr int kOverTheScene = 100;  // and under cards

}  // namespace

void QV_Ad_View_Manager::Make() {
  engine::Object::Build("QV_Ad_View_Manager", {}, [](engine::Object& root) {
    root.add<engine::Canvas>(engine::Stack::Scene, kOverTheScene);
    auto& look = root.add<QVLightDarkModeController>();
    auto& strip = Widgets(root, look).Plate("ad_view_background", {}, {}, Widgets::Ink::Ground, 1, 0);
    const auto rect = strip.object().find<engine::Rect>();
    rect->set_anchors({0, 0}, {1, 0});
    rect->set_pivot({0.5f, 0});
    rect->set_position({});
    strip.object().set_active(false);
    root.add<QV_Ad_View_Manager>().ad_view_background = strip.object();
  }).Keep();
}

void QV_Ad_View_Manager::OnEnable() {
  Check_QVP();
  qvP->qv_ad_view_manager = this;
  const float below = engine::Screen::safe_area().y / engine::Screen::pixels_per_unit();
  ad_view_background->find<engine::Rect>()->set_size({0, kStrip + below});
}

}  // namespace QV
