/*
 * Lets the player type a level number on a keypad, or draw one at random, and hands it to the
 * menu's replay. Each key handler changes replay_level and then calls Set_Text, which brings the
 * title, the range and the Replay button in line with it. A typed number is kept only up to
 * Highest(), and 0 stands for no choice. The number is the one shown to the player; Level_Shown_As
 * converts it when the choice is handed over.
 */
#include "menu/views/level_picker.h"

#include "base/numbers.h"
#include "core/card.h"
#include "core/preferences.h"
#include "core/testers.h"
#include "engine/time.h"
#include "game/outcome/rules/fail_routing.h"
#include "menu/menu_manager.h"
#include "menu/replay.h"
#include "progress/phoenix.h"

namespace QV {
namespace {

using engine::Vec2;
using Policy::ReplayPick, Policy::Text;

constexpr float kKey = 176, kKeysApart = 216, kDigit = 88, kWord = 28;

}  // namespace

Ref<engine::Object> QVLevelPicker::Make() {
  return Make_Card_View<QVLevelPicker>("Level_Picker", 0, [](QVLevelPicker& view, Card& card) {
    view.Check_QVP();
    view.card = card;
    view.level_text = card.Title("");
    view.description_text = card.Words("");
    const Vec2 room{2 * kKeysApart + kKey, 3 * kKeysApart + kKey};
    const Widgets on = card.on().Under(card.Picture("Keys", room));
    const auto key = [&](int column, int row, const std::string& words, float size, std::function<void()> act) {
      // Centres the grid of three by four: columns 0 to 2 land at x -216, 0 and 216, rows 0 to 3
      // at y 324, 108, -108 and -324.
      const Vec2 at{static_cast<float>(column - 1) * kKeysApart, (1.5f - static_cast<float>(row)) * kKeysApart};
      engine::Object& disc = on.Plate("Key_" + words, at, {kKey, kKey}, Widgets::Ink::Ink, Theme::kQuiet).object();
      auto& label = on.Under(disc).Words("Label", words, {}, Theme::Type::Button);
      label.style.size = size;
      label.style.weight = 700;
      on.Press(disc, std::move(act));
    };
    for (int digit = 1; digit <= 9; ++digit)
      key((digit - 1) % 3, (digit - 1) / 3, Text(digit), kDigit, [&view, digit] { view.Level_Key_Pressed(digit); });
    key(0, 3, "RANDOM", kWord, [&view] { view.Random_Pressed(); });
    key(1, 3, "0", kDigit, [&view] { view.Level_Key_Pressed(0); });
    key(2, 3, "CLEAR", kWord, [&view] { view.Clear_Pressed(); });
    view.replay_button = card.Blue("Replay", "Replay", [&view] { view.Level_Pressed(); }).object();
    // Comes last, because it writes to both labels and the button made above.
    view.Set_Text();
  });
}

int QVLevelPicker::Highest() const {
  return QVPhoenix::Shown_Level(
      qvP, ReplayPick::MaxLevel(QVTesters::Compiled_On ? qvP->last_level : qvP->current_level, qvP->last_level));
}

void QVLevelPicker::Set_Text() {
  const int highest = Highest();
  description_text->set_text(highest == 1 ? "Replay level 1 only"
                                          : "Levels are available\nbetween 1 & " + Text(highest));
  Write(*level_text, Theme::Type::Title, replay_level > 0 ? "Replay Level " + Text(replay_level) : "Select Level");
  replay_button->set_active(replay_level > 0);
  card->Arrange();
}

void QVLevelPicker::Level_Key_Pressed(int digit) {
  qvP->Menu_Tap();
  // Appends a digit: 4 and then 5 gives 45. With 50 as the highest, another 5 makes 455, which
  // clears the choice instead of being cut down to 50. A leading 0 leaves it at 0.
  const int typed = replay_level * 10 + digit;
  replay_level = typed > Highest() ? 0 : typed;
  Set_Text();
}

void QVLevelPicker::Random_Pressed() {
  qvP->Menu_Tap();
  replay_level = ReplayPick::FromRoll(Highest(), replay_level, engine::Random::Unit());
  Set_Text();
}

void QVLevelPicker::Clear_Pressed() {
  qvP->Menu_Tap();
  replay_level = 0;
  Set_Text();
}

void QVLevelPicker::Level_Pressed() {
  if (replay_level < 1) return;
  // Without a menu no replay is chosen and the card merely closes.
  if (const auto menu = engine::FindAny<MenuManager>())
    menu->replay->Choose_Replay(QVPhoenix::Level_Shown_As(qvP, replay_level));
  Close_View();
}

void QVLevelPicker::Close_View() {
  qvP->Menu_Tap();
  Slide_Out(-2, 0.5f);
}

}  // namespace QV
