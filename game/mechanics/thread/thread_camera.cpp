// The camera shows the whole box between the cards above and the banner below.
#include <algorithm>

#include "ads/ad_view_manager.h"
#include "ads/banner_room.h"
#include "core/preferences.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/mechanics/thread/rules/thread_framing.h"
#include "game/mechanics/thread/thread_mechanic.h"
#include "game/outcome/game_hud.h"

namespace QV {
namespace {

constexpr float kUsualBottom = 0.12f, kUsualTop = 0.173f;  // covered shares of the screen's height

struct Bands {
  float bottom = kUsualBottom, top = kUsualTop;
};

Bands Thread_Screen_Bands(const DotGameManager& game) {
  const auto height = static_cast<float>(engine::Screen::height());
  Bands bands;
  bands.top = 0;
  for (const auto& card : {game.hud->instruction_card.ref(), game.hud->time_card.ref()})
    bands.top = std::max(bands.top, (height - card->find<engine::Rect>()->on_screen().y) / height);
  const auto& ads = game.qvP->qv_ad_view_manager;
  if (const auto strip = ads && ads->ad_view_background ? ads->ad_view_background->find<engine::Rect>() : nullptr) {
    const auto covered = strip->on_screen();
    bands.bottom = (covered.y + covered.height) / height;
  }
  const float banner = BannerRoom::Pixels(*game.qvP) + std::max(0.0f, engine::Screen::safe_area().y);
  bands.bottom = std::max(bands.bottom, banner / height);
  return bands;
}

}  // namespace

void ThreadMechanic::Thread_Frame() {
  float size = game.camera_home_size, centre = 0;
  engine::Guard("DotGameManager.Thread_Frame", [&] {
    const Bands bands = Thread_Screen_Bands(game);
    const auto fit = Policy::ThreadFraming::Fit(game.camera_obj->aspect(), bands.bottom, bands.top, size);
    size = static_cast<float>(fit.halfHeight);
    centre = static_cast<float>(fit.centreY);
  });
  game.camera_home_size = game.camera_obj->size = size;
  game.camera_home_y = centre;
  game.camera_obj->object().set_y(centre);
}

}  // namespace QV
