/*
 * Plays a scripted lesson in two stages on the ordinary ring, driven by typed words, tweens and
 * timers. Intro_Welcome_Flow clears the board, speaks and sets up the ring; landings then count
 * down from three, and the last completes the stage. The first stage leads back into the flow as
 * stage two, the second into End, which makes the real level. A collision halts the ring, then
 * queues the uncounted dots again. Touches are opened after dots are queued and shut on completion
 * or collision.
 */
#include "game/welcome.h"

#include <algorithm>

#include "ads/advertising_manager.h"
#include "base/numbers.h"
#include "core/audio_manager.h"
#include "core/confetti.h"
#include "core/preferences.h"
#include "core/vibration_manager.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/dot_light_dark_manager.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/highlight_overlap.h"
#include "game/pulse.h"
#include "game/sticks.h"
#include "progress/phoenix.h"

namespace QV {
namespace {

using engine::Ease, engine::Tween;

constexpr int kDots = 3;
constexpr float kRingSpeed = 30;  // degrees a second
constexpr float kLabelSeconds = 0.5f, kTouchDelay = 0.2f;
// The label starts at kTop, drops to kMiddle and kBottom while it explains, then climbs through
// kHigher, kHigh and kRest as the dots land.
constexpr float kTop = 200, kMiddle = -130, kBottom = -920, kHigher = -850, kHigh = -750, kRest = -650;  // of the label
constexpr float kFarewellSeconds = 3;
constexpr float kComesFromBelow = 5, kComesIn = 0.3f, kOneAfterAnother = 0.03f;

// The component sits on the canvas object itself, the one End destroys. Both sets of balls start
// inactive and stay so until Rain wakes them.
Intro_Welcome_Manager& Build_Words(const BoardColours& colours) {
  engine::Object& canvas = engine::Object::Make("Welcome");
  canvas.add<engine::Canvas>(engine::Stack::Scene, 1);
  auto& words = canvas.add<Intro_Welcome_Manager>();
  const auto balls = [&](std::string_view name) -> engine::Object& {
    engine::Object& o = engine::Object::Make(name, canvas);
    o.add<engine::Rect>().Fill();
    o.add<Confetti>().accent = Theme::kPassedDark;
    o.set_active(false);
    return o;
  };
  words.particles = balls("Particles");
  words.celebration_particles = balls("Celebration_Particles");
  engine::Object& label = engine::Object::Make("Welcome_Label", canvas);
  label.add<engine::Rect>(engine::Vec2{0, kTop}, engine::Vec2{Theme::kContent, 100});
  label.add<engine::Group>();
  auto& text = label.add<engine::Text>();
  text.style = Theme::Style(Theme::Type::Title);
  text.colour = colours.words;
  words.welcome_label = text;
  return words;
}

// The object must carry a Confetti. Its limits are set before it is activated and restarted, so
// each rain runs with its own numbers.
void Rain(engine::Object& balls, int most, float gravity) {
  const auto confetti = balls.find<Confetti>();
  confetti->most = most;
  confetti->gravity = gravity;
  balls.set_active(true);
  confetti->Restart();
}

}  // namespace

engine::Routine Animate_Text_Change(Ref<engine::Text> label, std::string text, int letters_kept, float delay) {
  const std::string before = label->text();
  // Letters are counted in bytes, and a count outside the old text is pulled back into it.
  const auto kept = static_cast<std::size_t>(std::clamp(letters_kept, 0, static_cast<int>(before.size())));
  for (std::size_t n = before.size(); n > kept; --n) {
    label->set_text(before.substr(0, n));
    co_await engine::Seconds{delay};
  }
  // Starts at zero letters, so an empty text still wipes the last unwanted letter.
  for (std::size_t n = 0; n <= text.size(); ++n) {
    label->set_text(before.substr(0, kept) + text.substr(0, n));
    co_await engine::Seconds{delay};
  }
}

void Welcome::Build(bool) {
  game.hud->jj_object->set_active(false);
  intro_welcome_manager = Build_Words(BoardColours::Of(*game.qvP));
  Intro_Welcome_Flow();
}

void Welcome::Say(std::string_view text, float seconds_a_letter) {
  game.Run(Animate_Text_Change(intro_welcome_manager->welcome_label.ref(), std::string(text), 0, seconds_a_letter));
}

void Welcome::Move_Label(float y, float delay) {
  Tween::MoveLocalY(Label(), y, kLabelSeconds).Ease(Ease::OutQuad).Delay(delay);
}

// Returns the tween so that a caller can chain what follows the fade.
Tween Welcome::Fade_Label(float from, float to, float seconds) {
  return Tween::Value(Label(), from, to, seconds,
                      [group = Label()->find<engine::Group>()](float alpha) { group->alpha = alpha; });
}

void Welcome::Intro_Welcome_Flow() {
  if (const auto ads = game.qvP->qv_advertising_manager) {
    // Stays set through both stages; End clears it before it shows the banners again.
    ads->showing_intro_hide_banner = true;
    ads->Hide_Banners();
  }
  game.board_colours->Set_Mode();
  game.centre_label->set_text("");
  game.centre_label_2->set_text("");
  Clear_Board();
  const auto label = Label();
  const auto particles = intro_welcome_manager->particles.ref();
  // The label starts down after 1 second, "how to play..." follows at 3, and 3 seconds later the
  // label drops for half a second. The ring is thus set up at about 6.5 seconds.
  if (intro_welcome_stage == 1) {
    game.centre_dot->set_active(false);  // the words stand in its place
    intro_welcome_manager->welcome_label->set_text("welcome.");
    label->set_y(kTop);
    Move_Label(kMiddle, 1);
    game.After(3, [this, label, particles] {
      Say("how to play...");
      Tween::MoveLocalY(label, kBottom, kLabelSeconds).Ease(Ease::OutQuad).Delay(3).Then([this, particles] {
        Say("tap to shoot.");
        Rain(*particles, 12, -20);
        Set_Up_Ring();
      });
    });
    return;
  }
  // Here the ring comes after 0.5 seconds of falling and 2 of waiting, and "aim for the spaces."
  // one second after it.
  Say("avoid collisions.");
  Tween::MoveLocalY(label, kBottom, kLabelSeconds).Ease(Ease::OutQuad).Then([this, particles] {
    Rain(*particles, 12, -20);
    game.After(2, [this] {
      Set_Up_Ring();
      game.After(1, [this] { Say("aim for the spaces."); });
    });
  });
}

// Used before either stage and again before the real level, so that no dots or sticks are carried
// over.
void Welcome::Clear_Board() {
  game.dot_rotation_manager->Remove_All_Dots();
  game.dot_line_manager->Remove_All_Lines();
  game.dot_queue_y_pos = 0;
}

// The totals must be set before Queue_Dots, which makes totalDots of them. Stage one leaves the
// ring empty; stage two puts three blank dots in the way. Touches open last, once there is
// something to shoot.
void Welcome::Set_Up_Ring() {
  auto& ring = *game.dot_rotation_manager;
  game.currentSpeed = kRingSpeed;
  game.totalDots = game.totalDotsInitial = kDots;
  game.blankDots = intro_welcome_stage == 1 ? 0 : kDots;
  game.Start_Rings();
  game.centreRythmicPulse1->Begin(kDots);
  Queue_Dots();
  ring.intro_welcome_mode = true;
  ring.Add_Blank_Dots(game.blankDots);
  Open_Touches();
}

// The dots come from below, one after another.
void Welcome::Queue_Dots() {
  game.dot_queue_y_pos = 0;
  game.Create_Dot_Queue(game.totalDots);
  float delay = 0;
  for (const auto& dot : game.dot_queue) {
    // The resting height is read before the dot is moved down, as the tween has to return there.
    // The three dots start at 0, 0.03 and 0.06 seconds, so the last arrives at 0.36.
    const float rest = dot->position().y;
    dot->set_y(rest - kComesFromBelow);
    Tween::MoveLocalY(dot, rest, kComesIn).Ease(Ease::OutQuad).Delay(delay);
    delay += kOneAfterAnother;
  }
}

void Welcome::Open_Touches() {
  // Touched turns presses away during the lesson until this timer has fired.
  game.After(kTouchDelay, [&game = game] { game.intro_touch_enabled = true; });
}

void Welcome::Intro_Dot_Landed(const Ref<engine::Object>&) {
  // totalDots still includes the landing dot: 3 at the first landing leaves 2, and 1 at the last
  // leaves 0, which completes the stage.
  const int left = game.totalDots - 1;  // this one is just being counted
  const bool first_stage = intro_welcome_stage == 1;
  switch (left) {
    case 2:
      first_stage ? Say("nice. 2 more.", 0.004f) : Say("2 more.");
      intro_welcome_manager->particles->set_active(false);
      return Move_Label(kHigher);
    case 1:
      first_stage ? Say("great! 1 more.", 0.003f) : Say("1 more.");
      return Move_Label(kHigh);
    case 0:
      first_stage ? Say("perfect!", 0.002f) : Say("you got this.");
      return Complete_Stage();
  }
}

void Welcome::Complete_Stage() {
  // Shut at once, or a press during the celebration could still reach the mechanic.
  game.intro_touch_enabled = false;
  if (game.qvP->qv_audio_manager) game.qvP->qv_audio_manager->Play_Success_Sound();
  if (game.qvP->qv_vibration_manager) game.qvP->qv_vibration_manager->Level_Passed();
  game.camera_obj->background = Theme::PassedGround(game.qvP->dark_mode);
  const auto celebration = intro_welcome_manager->celebration_particles.ref();
  const auto hide = [celebration] { celebration->set_active(false); };
  if (intro_welcome_stage == 1) {
    Move_Label(kRest);
    Rain(*celebration, 150, -80);
    game.After(5, [this, hide] {
      hide();
      // The flow chooses its script by the stage, so this has to change before the call.
      intro_welcome_stage = 2;
      Intro_Welcome_Flow();
    });
    return;
  }
  Rain(*celebration, 500, -120);
  // The steps interlock: the words fade from 4.5 to 5 seconds, End brings them back at 6, the
  // celebration is hidden at 8, and the words are destroyed at 9, three seconds after End.
  game.After(4.5f, [this] { Fade_Label(1, 0, 0.5f).Then([label = Label()] { label->set_y(kRest); }); });
  game.After(8, hide);
  game.After(6, [this] { End(); });
}

void Welcome::End() {
  Fade_Label(0, 1, 0.2f);
  Say("good luck and enjoy!");
  // Holds the words rather than this object, which Create_Level below replaces before the timer
  // fires.
  game.After(kFarewellSeconds, [words = intro_welcome_manager] { words->object().Destroy(); });
  if (const auto ads = game.qvP->qv_advertising_manager) {
    ads->showing_intro_hide_banner = false;
    ads->Show_Banners();
  }
  // Both flags must be down before Create_Level, since the lesson plays in place of a level while
  // the controller's is up.
  game.intro_welcome_mode = game.dot_rotation_manager->intro_welcome_mode = false;
  game.board_colours->Set_Mode();
  game.hud->Show_Corner_Logo();
  game.centre_label->set_text(Policy::Text(QVPhoenix::Shown_Own_Level(game.qvP)));
  game.centre_label_2->set_text("LEVEL");
  Clear_Board();
  game.Create_Level();  // another way of playing takes this one's place
}

bool Welcome::Contact(engine::Object& own, engine::Object& other) {
  // Stores the dot that was hit, whichever side of the contact the last shot is on.
  game.collided_last_dot = game.last_shot_dot == &own ? Ref<engine::Object>(other) : Ref<engine::Object>(own);
  // One collision can report several contacts; the flag lets the first start the routine and holds
  // until that routine resets it.
  if (!std::exchange(intro_welcome_collided, true)) game.Run(Intro_Dot_Collided());
  return true;
}

// What had not been counted is shot again; what had landed stays.
engine::Routine Welcome::Intro_Dot_Collided() {
  game.intro_touch_enabled = false;
  auto& ring = *game.dot_rotation_manager;
  const auto label = intro_welcome_manager->welcome_label.ref();
  ring.stopRotating = true;
  engine::CancelAll();
  Say("oops! avoid hitting the dots.");
  if (game.last_shot_dot && game.collided_last_dot) {
    game.highlight_overlap->Mark(*game.last_shot_dot, *game.collided_last_dot, BoardColours::Of(*game.qvP).pale_ink);
    game.highlight_overlap->visible = true;
  }
  game.camera_obj->background = Theme::kFailed;
  label->colour = Theme::kOnColour;
  co_await engine::Seconds{2};

  Say("aim for the spaces.");
  game.board_colours->Set_Mode();
  label->colour = BoardColours::Of(*game.qvP).words;
  game.highlight_overlap->Hide();
  // Counted shots keep their dots on the ring. With one landed, totalDots is 2, so Queue_Dots
  // below brings two new ones.
  for (const auto& shot : game.shots) {
    if (shot.counted || !shot.dot) continue;
    // The ring gives the dot up before it is destroyed.
    ring.Take_Back(shot.dot);
    engine::Destroy(shot.dot);
  }
  game.shots.clear();
  game.pp_landings_pending = 0;
  game.Clear_Queue();
  Queue_Dots();
  // From here a new contact can start the routine again.
  ring.stopRotating = intro_welcome_collided = false;
  Open_Touches();
}

}  // namespace QV
