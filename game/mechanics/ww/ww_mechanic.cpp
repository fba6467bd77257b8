#include "game/mechanics/ww/ww_mechanic.h"

#include "engine/engine.h"

namespace QV {
namespace {

using Policy::WWBoard, Policy::WWDifficulty, Policy::WWLadder;

constexpr engine::Key kNumbers[] = {engine::Key::One, engine::Key::Two, engine::Key::Three, engine::Key::Four};

}  // namespace

void WWMechanic::Prepare(int source) {
  WWLadder::Level level = WWLadder::For(source);
  if (!game.KK_Queue_Gaps())
    for (auto& feed : level.Feeds) feed.Slots.clear();
  flight_alt = level.ShotTimeAlt;
  pulse_every = level.PulseEvery;
  Set_Queues(level.Volleys());
  board.Prep_WW_Board(std::move(level));
}

void WWMechanic::Build(bool /*retrying*/) {
  board.WW_Build_Rings();
  Create_Queues();
  board.WW_Add_Blanks();
  game.Start_Pulses();
  Start_Pulse();
}

void WWMechanic::Update() { Choose_By_Key(std::span(kNumbers).first(game.rings.size())); }

void WWMechanic::Dress(engine::Object& dot, int feed, int /*number*/) const {
  dot.set_scale(board.ww_dot_scale * static_cast<float>(WWDifficulty::FeedSize(board.ww_level, feed)));
  dot.find<DotCollider>()->dot_rotation_manager = board.Ring_Fed_By(feed);
}

std::vector<int> WWMechanic::Volley_For(const Tap& tap) const {
  if (!board.ww_level.Choose) return Next_Volley();
  const auto volley = WWBoard::RingVolley(board.ww_level, Ring_Meant(tap), Fired());
  const bool flying = std::ranges::any_of(volley, [this](int feed) { return static_cast<bool>(in_flight[feed]); });
  return flying ? std::vector<int>() : volley;
}

int WWMechanic::Ring_Meant(const Tap& tap) const {
  if (key_choice >= 0) return key_choice;
  return tap.keyboard || !tap.pointer ? 0 : board.Ring_At(*tap.pointer);
}

}  // namespace QV
