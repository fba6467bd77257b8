#include "tests/driver/driver.h"

#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <sstream>

#include "ads/house_ads.h"
#include "app/boot.h"
#include "base/numbers.h"
#include "core/alert_view_manager.h"
#include "core/build_settings.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "core/testers.h"
#include "engine/engine.h"
#include "engine/screen/screen.h"
#include "game/dot_game_manager.h"
#include "game/probe.h"
#include "menu/daily_entry.h"
#include "menu/menu_manager.h"
#include "menu/replay.h"
#include "menu/settings.h"
#include "menu/streak.h"
#include "platform/stand_ins.h"
#include "social/push.h"
#include "social/share_card_renderer.h"
#include "social/share_cards.h"
#include "tests/player/player.h"

namespace QV {
namespace {

using engine::Vec2;
using nlohmann::json;

constexpr int kFinger = 1, kSeen = 100;

struct Refused : std::runtime_error {
  using std::runtime_error::runtime_error;
};

std::string Hex(engine::Colour c) {
  char text[12];
  std::snprintf(text, sizeof text, "#%02X%02X%02X%02X", int(c.r * 255 + .5f), int(c.g * 255 + .5f),
                int(c.b * 255 + .5f), int(c.a * 255 + .5f));
  return text;
}

double Number(const std::string& text) {
  const auto value = Policy::ParseDouble(text);
  if (!value) throw Refused("no number: " + text);
  return *value;
}

std::pair<std::string, std::string> KeyAndValue(const std::string& text) {
  const auto at = text.find('=');
  if (at == std::string::npos) throw Refused("KEY=VALUE expected");
  return {text.substr(0, at), text.substr(at + 1)};
}

json StateLine() {
  const GameProbe p = Probe();
  return {{"scene", p.scene},   {"level", p.level},   {"mechanic", p.mechanic}, {"left", p.left}, {"over", p.over},
          {"passed", p.passed}, {"failed", p.failed}, {"camera", p.camera},     {"card", p.card}, {"toast", p.toast}};
}

// "level", "close" and "progress" show the board that was played.
void Save_Share_Card(const std::string& kind, const std::string& file) {
  engine::OpenOffscreen();
  const auto state = FindPreferences();
  const auto sample = QVShareCards::Try_Sample(state, kind);
  if (!sample.missing.empty()) throw Refused(sample.missing);
  const auto card = QVShareCardRenderer::Render(state, sample.moment, state->dark_mode, "Share jj 2 with your rival");
  if (!card) throw Refused("no card");
  card->SavePng(file);
}

// Where a visible thing stands, in pixels; empty when it has no place on the screen.
engine::Box2 Place(const engine::Renderer& one) {
  if (const auto rect = one.object().find<engine::Rect>()) return rect->on_screen();
  const auto game = engine::FindAny<DotGameManager>();
  const auto camera = game ? game->View_Camera() : engine::FindAny<engine::Camera>();
  if (!camera) return {};
  const auto at = one.object().world_position();
  const auto* sprite = dynamic_cast<const engine::Sprite*>(&one);
  const float radius = sprite ? sprite->world_radius() : 0;
  const engine::Vec3 middle = camera->WorldToScreen(at);
  const float r = radius * camera->PixelsPerUnit(middle.z);
  return {middle.x - r, middle.y - r, 2 * r, 2 * r};
}

std::string_view TextOf(const engine::Renderer& one) {
  return one.kind() == engine::Renderer::Kind::Text ? std::string_view(static_cast<const engine::Text&>(one).text())
                                                    : std::string_view();
}

std::vector<engine::Renderer*> Visible() {
  std::vector<engine::Renderer*> shown;
  for (engine::Renderer* one : engine::Renderer::All())
    if (!one->gone() && one->running()) shown.push_back(one);
  std::sort(shown.begin(), shown.end(), [](const auto* a, const auto* b) { return a->id() < b->id(); });
  return shown;
}

bool Lies_In(const engine::Ref<engine::Object>& inner, const engine::Object& outer) {
  for (auto o = inner; o; o = o->parent())
    if (o == &outer) return true;
  return false;
}

QVAlertViewManager& Alerts() { return *FindPreferences()->qv_alert_view_manager; }

std::string Lines(std::string text) {  // "\\n" breaks a line
  for (std::size_t at; (at = text.find("\\n")) != std::string::npos;) text.replace(at, 2, "\n");
  return text;
}

using Cards = std::map<std::string, std::function<void()>>;

Cards Menu_Cards() {
  const auto menu = engine::FindAny<MenuManager>();
  return {{"daily", [] { Alerts().Show_Daily_View(); }},
          {"calendar", [] { Alerts().Show_Calendar_View(); }},
          {"medals", [] { Alerts().Show_Arc_View(true); }},
          {"ceremony", [] { Alerts().Show_Ceremony_View(15, true); }},
          {"completed", [] { Alerts().Show_Completed_View(); }},
          {"replay", [] { Alerts().Show_Replay_View(); }},
          {"reminders", [] { Alerts().Show_Reminders_View(); }},
          {"rounds", [] { Alerts().Show_Jj_Plus_View(); }},
          {"rate", [] { Alerts().Show_Rate_View(); }},
          {"chat", [] { Alerts().Show_Discord_View(); }},
          {"colours", [] { Alerts().Show_Custom_Color_View({}, {}, true); }},
          {"zoom", [] { Alerts().Show_Custom_Zoom_View({}, {}); }},
          {"jump", [] { Alerts().Show_Jump_Ahead_View(FindPreferences()->current_level, 60, 3); }},
          {"share", [] { Alerts().Show_Share_View(); }},
          {"archive", [] { Alerts().Show_Legends_View(); }},
          {"look", [] { Alerts().Show_Light_Dark_View(); }},
          {"offline", [] { Alerts().Show_No_Internet_View(); }},
          {"streak", [menu] { menu->streak->Show_Streak_View_Pop(false); }},
          {"notice", [menu] { menu->daily->Show_Daily_Notice_View(); }},
          {"stats", [menu] { menu->settings->View_Stats(); }},
          {"about", [menu] { menu->settings->About_Pressed(); }},
          {"help", [menu] { menu->settings->Help_Pressed(); }},
          {"time", [menu] { menu->settings->Reminders_Pressed(); }},
          {"levels", [menu] { menu->replay->Open_Replay_Level_Picker(); }}};
}

void Open_Card(const std::string& name) {
  Cards cards = Menu_Cards();
  cards["house-ad"] = [] { QVHouseAds::Show_Full_Screen(FindPreferences(), "interstitial"); };
  cards["house-strip"] = [] { QVHouseAds::Show_Banner(FindPreferences(), true); };
  const auto found = cards.find(name);
  if (found == cards.end()) throw Refused("no such card: " + name);
  found->second();
}

// "name|title|text|button|second choice", of which the end may be missing.
void Open_Alert(const std::string& text) {
  auto parts = Policy::Split(Lines(text), '|');
  parts.resize(5);
  Alerts().Create_Alert_View(parts[3].empty() ? AlertKind::InfoCard : AlertKind::Card, parts[1], parts[2], parts[3],
                             parts[0], parts[4]);
}

}  // namespace

Driver::Driver() {
  platform::Services::Get().Renew();
  engine::SetConsole(false);
  engine::Device::Get().built_on = Policy::DateTime::Of(2025, 1, 1).DayNumber();
  engine::Clock::Set(Policy::DateTime::Of(2026, 3, 6, 9), 0);
}

Driver::~Driver() {
  Quit();
  engine::Clock::Reset();
  engine::Device::Get().built_on = 0;
}

void Driver::Launch() {
  Quit();
  engine::App::Launch({.store_path = store_, .boot = Boot, .sound = false, .seed = seed_});
}
void Driver::Quit() {
  if (engine::App::running()) engine::App::Quit();
}

void Driver::Step(int frames, double per_second) {
  for (int i = 0; i < frames && engine::App::running(); ++i) engine::App::Frame(1 / per_second);
}

std::string Driver::State(std::string_view key) const {
  const json state = StateLine();
  const auto found = state.find(std::string(key));
  if (found == state.end()) throw Refused("no such value: " + std::string(key));
  return found->is_string() ? found->get<std::string>() : found->dump();
}

bool Driver::Until(std::string_view condition, double seconds) {
  const auto [key, value] = KeyAndValue(std::string(condition));
  for (double t = 0; t <= seconds; t += 1 / 60.0) {
    if (State(key) == value) return true;
    Step(1);
  }
  return false;
}

void Driver::Tap(Vec2 pixel) {
  engine::Input::Press(kFinger, pixel);
  Step(1);
  engine::Input::Release(kFinger);
  Step(1);
}

namespace {

// Where a thing can be touched, or why it can't.
std::optional<Vec2> Touchable(std::string_view text_or_name, std::string& why) {
  why = "nothing visible is called " + std::string(text_or_name);
  for (const engine::Renderer* one : Visible()) {
    if (TextOf(*one) != text_or_name && one->object().name() != text_or_name) continue;
    const Vec2 middle = Place(*one).centre();
    const auto touched = engine::TouchedAt(middle);
    if (!touched) {
      why = "nothing catches a touch there";
    } else if (Lies_In(one->object(), *touched) || Lies_In(touched, one->object())) {
      return middle;
    } else {
      why = "it is covered by " + touched->name();
    }
  }
  return std::nullopt;
}

}  // namespace

std::string Driver::Tap(std::string_view text_or_name) {
  std::string why;
  const auto at = Touchable(text_or_name, why);
  if (!at) return why;
  if (const auto button = engine::TouchedAt(*at)->find_in_parents<engine::Button>())  // a person sees it first
    for (int i = 0; i < kSeen && button && !button->ready(*at); ++i) Step(1);
  Tap(*at);
  return "";
}

bool Driver::Tap_Both(std::string_view one, std::string_view other) {
  std::string why;
  const auto first = Touchable(one, why), second = Touchable(other, why);
  if (!first || !second) return false;
  engine::Input::Press(kFinger, *first);
  engine::Input::Press(kFinger + 1, *second);
  Step(1);
  engine::Input::Release(kFinger);
  engine::Input::Release(kFinger + 1);
  Step(1);
  return true;
}

// Some fails go on by themselves, others lead to the menu: there one presses Play.
void Driver::Try_Again() {
  constexpr int kAtMost = 20 * 60;  // frames
  for (int i = 0; i < kAtMost && Probe().over; ++i) Step(1);
  if (State("scene") != "Menu") return;
  Step(60);
  Tap("Play_Button");
  Until("scene=Game", 5);
}

std::vector<std::string> Driver::Cards() {
  std::vector<std::string> names;
  for (const auto& [name, open] : Menu_Cards()) names.push_back(name);
  return names;
}

// A player learns from a fail.
std::string Driver::Autoplay(int left) {
  constexpr int kAttempts = 8;
  if (State("scene") == "Menu" || Probe().over) Try_Again();
  if (State("scene") != "Game") return "there is no game to play: " + StateLine().dump();
  if (const std::string way = Probe().mechanic; !player::Skill_For(way)) return "the player has not learnt " + way;
  player::Player player;
  for (int i = 0; i < kAttempts; ++i) {
    if (left > 0) {
      while (!Probe().over && Probe().left > left) player.Act(), Step(1);
      if (!Probe().over) return "";
    }
    const auto attempt = player.Play();
    if (attempt.passed) return "";
    if (!attempt.over) return "no end in sight: " + StateLine().dump();
    Try_Again();
  }
  return "failed " + std::to_string(kAttempts) + " times";
}

std::string Driver::Tree() const {
  json tree = json::array();
  for (const engine::Renderer* one : Visible()) {
    const auto place = Place(*one);
    engine::Colour colour;
    if (const auto* image = dynamic_cast<const engine::Image*>(one)) colour = image->colour;
    if (const auto* sprite = dynamic_cast<const engine::Sprite*>(one)) colour = sprite->colour;
    if (const auto* text = dynamic_cast<const engine::Text*>(one)) colour = text->colour;
    tree.push_back(
        {{"name", one->object().name()},
         {"text", TextOf(*one)},
         {"colour", Hex(colour)},
         {"rect", {std::lround(place.x), std::lround(place.y), std::lround(place.width), std::lround(place.height)}}});
  }
  return tree.dump();
}

std::string Driver::Events() const {
  json events = json::array();
  auto& analytics = platform::StandIns::Get().analytics;
  for (const auto& event : analytics.events) {
    json parameters = json::object();
    for (const auto& parameter : event.parameters)
      std::visit([&](const auto& value) { parameters[parameter.name] = value; }, parameter.value);
    events.push_back({{"name", event.name}, {"parameters", parameters}});
  }
  analytics.events.clear();
  return events.dump();
}

// What the phone will remind the player of, the next one first.
static std::string Reminders() {
  std::multimap<std::string, json> booked;
  for (const auto& [id, one] : platform::StandIns::Get().notifications.scheduled) {
    const std::string at = Policy::FormatDate(one.fire_local, "yyyy-MM-dd HH:mm");
    booked.insert({at, {{"at", at}, {"daily", one.daily}, {"title", one.title}, {"text", one.text}}});
  }
  json list = json::array();
  for (const auto& [at, one] : booked) list.push_back(one);
  return list.dump();
}

std::string Driver::Do(std::string_view command) {
  std::istringstream words{std::string(command)};
  std::string verb, rest;
  words >> verb >> std::ws;
  std::getline(words, rest);
  const auto arguments = Policy::Split(rest, ' ');
  const auto number = [&](std::size_t i) { return Number(i < arguments.size() ? arguments[i] : ""); };
  const auto point = [&] { return Vec2{static_cast<float>(number(0)), static_cast<float>(number(1))}; };
  const auto on = [&] {
    if (rest != "on" && rest != "off") throw Refused("on or off expected");
    return rest == "on";
  };
  const auto open_store = [&] {
    if (engine::App::running()) return;
    engine::Store::Get().Open(store_);
    ZSecurePrefs::Initialize(Build::kStorePassword, Build::kStoreSalt);
    ZSecurePrefs::Resetting = false;  // as with the next launch
  };
  using Act = std::function<std::string()>;
  const std::map<std::string, Act> acts{
      {"screen", [&] { return engine::Screen::Set(int(number(0)), int(number(1))), "ok"; }},
      {"clock",
       [&] {
         const auto utc = Policy::ParseInstant(rest);
         if (!utc) throw Refused("a moment like 2026-03-06T09:00:00+01:00 expected");
         const auto local = Policy::ParseDate(rest.substr(0, 19), "yyyy-MM-ddTHH:mm:ss");
         engine::Clock::Set(*utc, static_cast<int>((local->ticks - utc->ticks) / Policy::DateTime::kMinute));
         return "ok";
       }},
      {"seed",
       [&] {
         seed_ = static_cast<std::uint64_t>(number(0));
         engine::Random::Seed(seed_);
         return "ok";
       }},
      {"store",
       [&] {
         open_store();
         const auto [key, value] = KeyAndValue(rest);
         ZSecurePrefs::SetString(key, value);
         engine::Store::Get().Save();
         return "ok";
       }},
      {"stored", [&] { return open_store(), ZSecurePrefs::HasKey(rest) ? ZSecurePrefs::GetString(rest) : "absent"; }},
      {"service",
       [&] {
         const auto blank = std::min(rest.find(' '), rest.size());
         platform::Instruct(rest.substr(0, blank), rest.substr(std::min(blank + 1, rest.size())));
         return "ok";
       }},
      {"config",
       [&] {
         auto& remote = platform::StandIns::Get().remote_config;
         const auto [key, value] = KeyAndValue(rest);
         remote.services = "Available";
         remote.remote[key] = value;
         return "ok";
       }},
      {"row",  // of a way's own table, played in place of every level: row kk 30; without a code the classic table's
       [&] {
         using Policy::JJ2Ladder;
         const auto way = arguments.size() > 1 ? JJ2Ladder::WithCode(arguments[0]) : JJ2Ladder::Mechanic::JJ;
         if (!way) throw Refused("no way to play is called " + arguments[0]);
         DotGameManager::row_under_test = {.Level = 100, .Mechanic = *way, .Source = int(number(arguments.size() - 1))};
         return "ok";
       }},
      {"tester",  // a build for testers, or not; five taps in the upper left corner open their panel
       [&] {
         QVTesters::Compiled_On = engine::Device::Get().development_build = on();
         return "ok";
       }},
      {"launch", [&] { return Launch(), "ok"; }},
      {"relaunch", [&] { return Launch(), "ok"; }},
      {"quit", [&] { return Quit(), "ok"; }},
      {"focus", [&] { return engine::App::Focus(on()), "ok"; }},
      {"pause", [&] { return engine::App::Pause(on()), "ok"; }},
      {"link", [&] { return engine::App::OpenedWithLink(rest), "ok"; }},
      {"step", [&] { return Step(int(number(0)), arguments.size() > 1 ? number(1) : 60), "ok"; }},
      {"until",
       [&] {
         if (!Until(arguments.at(0), number(1))) throw Refused("not within that time: " + StateLine().dump());
         return "ok";
       }},
      {"press", [&] { return engine::Input::Press(kFinger, point()), "ok"; }},
      {"move", [&] { return engine::Input::MoveTo(kFinger, point()), "ok"; }},
      {"release", [&] { return engine::Input::Release(kFinger), "ok"; }},
      {"tap",
       [&]() -> std::string {
         if (arguments.size() == 2 && Policy::ParseDouble(arguments[0]) && Policy::ParseDouble(arguments[1]))
           return Tap(point()), "ok";
         if (const std::string why = Tap(rest); !why.empty()) throw Refused(why);
         return "ok";
       }},
      {"alert", [&] { return Open_Alert(rest), "ok"; }},
      {"toast", [&] { return Alerts().Show_Toast(Lines(rest)), "ok"; }},
      {"overlay",
       [&] {
         Alerts().progress_label = rest;
         Alerts().Create_Alert_View(AlertKind::ProgressHud, "", "", "", "overlay");
         return "ok";
       }},
      {"card", [&] { return Open_Card(rest), "ok"; }},  // of the menu, by its name
      {"announce", [&] { return Alerts().Show_Announce_View(Lines(rest)), "ok"; }},
      {"explainer", [&] { return FindPreferences()->qv_push->Soft_Prompt_iOS_Call(), "ok"; }},
      {"dismiss", [&] { return Alerts().Destroy_Alert_View(rest), "ok"; }},  // an alert, by its name
      {"state", [&] { return StateLine().dump(); }},
      {"tree", [&] { return Tree(); }},
      {"dots",
       [&] {
         json dots = json::array();
         for (const auto& dot : Probe().dots)
           dots.push_back(
               {{"name", dot.name}, {"x", dot.at.x}, {"y", dot.at.y}, {"r", dot.radius}, {"colour", Hex(dot.colour)}});
         return dots.dump();
       }},
      {"autoplay",
       [&]() -> std::string {
         const int left = rest.empty() ? 0 : int(number(0));  // it may stop before the last ones
         if (const std::string why = Autoplay(left); !why.empty()) throw Refused(why);
         return left > 0 ? "played" : "passed";
       }},
      {"picture",
       [&] {
         if (!engine::SaveScreen(arguments.at(0), arguments.size() > 1 ? int(number(1)) : 1284))
           throw Refused("no picture could be drawn");
         return "ok";
       }},
      {"share_card", [&] { return Save_Share_Card(arguments.at(0), arguments.at(1)), "ok"; }},
      {"events", [&] { return Events(); }},
      {"reminders", [&] { return Reminders(); }},
      {"log", [&] { return json(engine::TakeLog()).dump(); }},
  };
  try {
    const auto act = acts.find(verb);
    if (act == acts.end()) throw Refused("no such command: " + verb);
    return act->second();
  } catch (const std::exception& e) {
    return std::string("error: ") + e.what();
  }
}

}  // namespace QV
