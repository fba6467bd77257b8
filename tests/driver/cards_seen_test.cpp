// A restless player presses whatever there is, at any moment, for weeks, and the game is killed, flown round the world
// and told wrong dates. Whatever the books say was shown has then stood before the player, and all that is due comes.
// JJ2_RESTLESS_PLAYERS=500 sends more of them.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <random>
#include <set>

#include "base/numbers.h"
#include "core/alert_view.h"
#include "core/alert_view_manager.h"
#include "core/card_view.h"
#include "game/dot_game_manager.h"
#include "game/outcome/outcome.h"
#include "platform/stand_ins.h"
#include "progress/rules/challenge_links.h"
#include "tests/phone.h"

namespace QV {
namespace {

using Policy::Text;

// One saved value that says a card was shown. It counts when the value changes to the given text,
// or to anything new if that text is empty, and any one of the listed cards will do.
struct Book {
  std::string_view key, shown;  // as it then reads; "": whatever it reads next
  std::vector<std::string_view> cards;
};
const Book kBooks[] = {{"l15_ceremony_fired", "yes", {"Ceremony_View"}},
                       {"jump_ahead_offered", "1", {"Jump_Ahead_View"}},
                       {"new_levels_pending", "0", {"Announce_View"}},
                       {"250_dots_landed", "true", {"Announce_View"}},
                       {"500_dots_landed", "true", {"Announce_View"}},
                       {"completion_told_at", "500", {"Completed_View"}},
                       {"zoom_card_due", "0", {"Zoom_View"}},
                       {"streak_skip_untold", "0", {"Streak_View"}},
                       {"streak_repair_for", "0", {"streak_repair_view"}},
                       {"last_share_tier", "", {"Share_View"}},
                       {"tenure_share_last_day", "", {"Share_View"}},
                       {"weekly_recap_shown_day", "", {"weekly_recap_view"}},
                       {"daily_promo_any",
                        "",
                        {"Rate_View", "Share_View", "QV_Reminders_View", "Color_View", "Zoom_View", "Jj_Plus_View"}},
                       {"stuck_route_shown_date", "", {"stuck_level_view", "Daily_Notice_View"}}};

// One player, wholly led by the seed: the number in a failure's trace is enough to send the same
// player again.
class Impatient {
 public:
  explicit Impatient(unsigned seed) : random_(seed) {
    // The remote answers are in place before the first launch. The level, the dots and the install
    // date are written while the game runs, and a second launch then begins the play with them.
    auto& remote = platform::StandIns::Get().remote_config;
    remote.services = "Available";
    remote.remote["retention_streak_v1"] =
        R"({"policy_id":"a","repair_enabled":true,"weekly_recap_enabled":true,"stuck_level_enabled":true})";
    remote.remote["core_v1"] =
        R"({"policy_id":"a","reveal_new_levels_day":0,"reveal_milestones_day":0,"reveal_breather_day":0})";
    for (const char* service : {"ads", "games", "share_sheet"}) platform::Instruct(service, "ok");
    phone_.Launch(Phone::kToMenu);
    ZSecurePrefs::SetInt("currentLevel", One({13, 14, 30, 57, 499, 500}));
    ZSecurePrefs::SetInt("last_level_seen", One({490, 500}));
    state().dots_landed = 700;
    ZSecurePrefs::SetString("install_date", "01_02_2026");
    Launch();
  }

  void Play() {
    constexpr int kActs = 500;
    // Stops at the first failure, so its message is not buried under those that would follow from
    // it.
    for (int i = 0; i < kActs && !testing::Test::HasFailure(); ++i) Act();
    // What is still owed after the wild part gets twelve quiet rests in which to come up. Only
    // then must the debts be zero.
    for (int i = 0; i < 12 && !testing::Test::HasFailure(); ++i) Rest_In_The_Menu();
    EXPECT_NE(Read("l15_ceremony_fired"), "due");
    for (const char* owed : {"new_levels_pending", "jump_ahead_medal_owed", "zoom_card_due", "streak_skip_untold"})
      EXPECT_EQ(ZSecurePrefs::GetInt(owed), 0) << owed;
    // The card for the end is owed only to a player who has gone past the last level.
    if (state().current_level > state().last_level) EXPECT_EQ(Read("completion_told_at"), "500");
  }

  static inline std::set<std::string_view> seen;  // books, by all players

 private:
  // Gives 0 up to below - 1, so below must be at least 1.
  int Any(int below) { return static_cast<int>(random_() % static_cast<unsigned>(below)); }
  template <class T>
  T One(std::initializer_list<T> of) {
    return of.begin()[Any(static_cast<int>(of.size()))];
  }
  static QVPreferences& state() { return *FindPreferences(); }
  static std::string Read(std::string_view key) { return ZSecurePrefs::GetString(key); }

  bool Stands(const Book& book) const {
    return std::ranges::any_of(book.cards, [this](auto card) { return stood_.contains(card); });
  }
  // The longest time any of the book's cards has stood, in frames, or 0 if none is there.
  int Stood(const Book& book) const {
    int frames = 0;
    for (const auto card : book.cards)
      if (const auto found = stood_.find(card); found != stood_.end()) frames = std::max(frames, found->second);
    return frames;
  }

  void Frame() {
    phone_.Play(Phone::kFrame);
    // The alert slot and the card views are separate, so the names of both are gathered. A name
    // stands for its card, whichever of the two shows it.
    std::set<std::string> names{std::string(state().qv_alert_view_manager->Card_Name())};
    for (const auto& view : engine::FindAll<CardView>()) names.insert(view->object().name());
    for (const std::string& name : names) ++stood_[name];
    // The books are read before departed cards are struck off. The other way round, a card that
    // writes in its last frame would seem never to have stood.
    for (const Book& book : kBooks) Watch(book);
    std::erase_if(stood_, [&](const auto& one) { return !names.contains(one.first); });  // one may write as it goes
    // Those that have already stood long enough go first, so the check below does not ask for
    // them.
    std::erase_if(stand_, [](const auto& one) { return one.second <= 0; });
    for (auto& [book, frames] : stand_)
      EXPECT_TRUE(Stands(*book)) << book->key << " with " << frames-- << " frames to go, after " << last_;
  }
  void Watch(const Book& book) {
    constexpr int kSeen = 20;  // frames in all
    // The new reading is stored even when the change turns out not to matter, so each change is
    // looked at once.
    const std::string now = Read(book.key), before = std::exchange(read_[book.key], now);
    // A debt goes both ways: streak_skip_untold rising from 0 is passed over, and only its return
    // to 0 says that the card was shown.
    if (now == before || !(book.shown.empty() || now == book.shown)) return;
    EXPECT_TRUE(Stands(book)) << book.key << " after " << last_;
    // A card seen for 5 frames owes 15 more. One seen for 25 gets 20 - 25 = -5, which Frame
    // strikes off at once.
    stand_.emplace_back(&book, kSeen - Stood(book));
    seen.insert(book.key);
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) Frame();
  }

  void Act() {
    // Of 41 equal chances, 24 are presses, 4 keys, 6 attempts and 4 waits, with one each for a
    // night, a link and a launch. A new act needs a larger number here as well as a branch.
    const int act = Any(41);
    if (act < 24)
      Press_A_Button();
    else if (act < 28)
      Type(One({engine::Key::Back, engine::Key::Space}));
    else if (act < 34)
      End_The_Attempt();
    else if (act < 38)
      Frames(Any(90));
    else if (act == 38)
      Another_Day();
    else if (act == 39)
      Follow_A_Link();
    else
      Launch();
  }
  void Follow_A_Link() {
    last_ = "a link";
    engine::App::OpenedWithLink("https://" + std::string(Policy::ChallengeLink::WebHost) + "/jj2/l/" +
                                Text(1 + Any(499)));
    Frame();
  }
  void Press_A_Button() {
    // Places are gathered, not buttons, and the finger goes through the ordinary input. So the
    // usual rules for taking a press apply to this player too.
    std::vector<engine::Vec2> places;
    for (const engine::Button* button : engine::Button::All())
      if (const auto rect = button->object().find<engine::Rect>(); button->running() && rect)
        if (button->object().name() != "Reset jj 2") places.push_back(rect->on_screen().centre());
    // With nothing to press a frame still passes, so time moves on.
    if (places.empty()) return Frame();
    last_ = "a press";
    engine::Input::Press(0, places[static_cast<std::size_t>(Any(static_cast<int>(places.size())))]);
    Frame();
    engine::Input::Release(0);
    Frame();
  }
  void Type(engine::Key key) {
    last_ = "a key";
    for (const bool down : {true, false}) engine::Input::PutKey(key, down), Frame();
  }
  void End_The_Attempt() {
    const auto game = engine::FindAny<DotGameManager>();
    // Between attempts there is nothing to end, so the player only waits a little.
    if (!game || game->game_over || !game->mechanic) return Frames(10);
    last_ = "an attempt";
    // Two of three attempts pass. The wait after it is anything from 0 to 299 frames, so the next
    // act can fall into the middle of the outcome.
    Any(3) ? game->outcome->Level_Passed() : game->outcome->Level_Failed();
    Frames(Any(300));
  }
  void Another_Day() {
    last_ = "a night";
    // Five times in six the day moves on, by one day for a draw of 0 or 1 and by two for a draw of
    // 2. Otherwise only the hour and the zone change.
    if (Any(6) > 0) day_ += 1 + Any(3) / 2;
    // One time in ten the clock is ten years ahead, and one in ten it is ten years behind. day_
    // does not take part in this, so the next night may be right again.
    const int wrong = Any(10);  // for a while
    const auto date = Policy::DateTime::Of(wrong == 0 ? 2036 : wrong == 1 ? 2016 : 2026, 3, 1).AddDays(day_);
    // Any full hour, and an offset from -660 to 720 minutes, which is 11 hours behind to 12 ahead.
    engine::Clock::Set(date.AddSeconds(3600 * Any(24)), 60 * (Any(24) - 11));
    if (Any(2)) return Launch();
    // The other half stay in the app, which meets the new date on coming back from a pause.
    engine::App::Pause(true), Frame(), engine::App::Pause(false);
  }
  // No player is quicker than that.
  void See_What_Came() {
    while (!stand_.empty()) Frame();
  }

  void Launch() {
    See_What_Came();
    last_ = "a launch";
    // Half of the launches follow a kill, so the game gets no orderly end.
    if (Any(2)) phone_.Kill();
    phone_.Launch();
    while (!FindPreferences() || !state().loaded || !state().qv_alert_view_manager) phone_.Play(Phone::kFrame);
    read_.clear();
    stood_.clear();
    // What the books say now is the starting point. Without it every saved value would look like a
    // change from nothing, and would ask for a card shown in an earlier run.
    for (const Book& book : kBooks) read_[book.key] = Read(book.key);
    Frames(Any(120));
  }

  // A card counts as closable once at least one of its buttons has stood; until then it is left
  // for a later round.
  static bool Can_Be_Closed(const engine::Object& card) {
    const auto buttons = card.all_in_children<engine::Button>();
    return std::ranges::any_of(buttons, [](const auto& button) { return button->stood(); });
  }
  // Comes home, looks at what comes up, and puts it away.
  void Rest_In_The_Menu() {
    See_What_Came();
    last_ = "a rest";
    // The player goes back to the own level before the menu is loaded, whatever was being played.
    state().Choose_Attempt(Whose::OwnLevel);
    state().LoadNextSceneAsync("Menu");
    // Closing one card may let the next one come, so there are eight rounds of at least 100
    // frames.
    for (int i = 0; i < 8; ++i) {
      Frames(100);
      See_What_Came();
      for (const auto& view : engine::FindAll<CardView>())
        if (Can_Be_Closed(view->object())) view->Close_View();
      const auto& alert = state().qv_alert_view_manager->alert_view;
      if (alert && Can_Be_Closed(alert->object())) alert->object().Destroy();
    }
  }

  std::mt19937 random_;
  Phone phone_;
  int day_ = 6;
  std::string last_;
  std::map<std::string_view, std::string> read_;
  // The open comparison lets a string_view be looked up without making a string of it.
  std::map<std::string, int, std::less<>> stood_;   // frames so far, by card
  std::vector<std::pair<const Book*, int>> stand_;  // frames for which it must still stand
};

TEST(Cards, HaveStoodWhenTheBooksSaySo) {
  const char* wanted = std::getenv("JJ2_RESTLESS_PLAYERS");
  // A text that is no number gives 0, and the loop then goes on only until the four books below
  // are met.
  const int players = wanted ? std::atoi(wanted) : 12;
  constexpr int kAtMost = 60;  // until one has come to each of these
  constexpr std::string_view kAll[] = {"l15_ceremony_fired", "new_levels_pending", "completion_told_at",
                                       "500_dots_landed"};
  const auto met = [](std::string_view book) { return Impatient::seen.contains(book); };
  // After the asked number of players, more are sent, up to 60, while one of the four books has
  // not been seen. If 12 have played and one is missing, number 13 follows.
  for (int seed = 1; !HasFailure() && (seed <= players || (seed <= kAtMost && !std::ranges::all_of(kAll, met)));
       ++seed) {
    SCOPED_TRACE("player " + Text(seed));
    Impatient(static_cast<unsigned>(seed)).Play();
  }
  // Guards against a test that passes because nothing happened: each of the four cards must have
  // come to somebody.
  for (const auto book : kAll) EXPECT_TRUE(met(book)) << book;
}

}  // namespace
}  // namespace QV
