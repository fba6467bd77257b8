// What stands around the tabs, and how the panel keeps in line with what they hold.
#include <algorithm>
#include <typeinfo>
#include <utility>

#include "admin/admin_testing_view.h"
#include "admin/pen.h"
#include "ads/google_ads_manager.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/testers.h"
#include "core/theming.h"
#include "engine/guard.h"
#include "engine/time.h"

namespace QV {
namespace {

using engine::Box2, engine::Colour, engine::Screen;

constexpr float kDesignWidth = 420, kMargin = 12;
constexpr float MinBottomPoints = 78, BottomMarginPoints = 8;  // of a banner without a height, and over it
constexpr float kBannerAtMost = 0.4f;                          // of the screen's height
constexpr float kBodyBelow = 218, kUnderBody = 28;
constexpr float kStatusLeast = 16, kStatusMost = 54, kStatusBelow = 8;
constexpr float kPillDarkens = 0.22f;
constexpr double kFreshArmedFor = 4, kBannerEvery = 1;  // seconds

const char* const kTabNames[] = {"JOURNEY", "MODES", "VIEWS"};

// A phone's pixels in a point.
float Scale() { return std::max(1.0f, static_cast<float>(Screen::width()) / kDesignWidth); }
float In_Points(float pixels) { return pixels / Scale(); }

bool Finger_On_Screen() {
  using Phase = engine::Touch::Phase;
  return std::ranges::any_of(engine::Input::Touches(), [](const engine::Touch& touch) {
    return touch.phase != Phase::Ended && touch.phase != Phase::Cancelled;
  });
}

void Draw_Cross(const PanelPen& disc, float size) {
  const float length = size * 0.46f, thickness = std::max(size * 0.075f, 2.0f);
  for (const float angle : {45.0f, -45.0f}) {
    const Box2 bar{(size - length) / 2, (size - thickness) / 2, length, thickness};
    auto& plate = disc.Plate("Bar", bar, {1, 1, 1}, thickness / 2);
    plate.object().set_angle(angle);
    plate.catches_touches = false;
  }
}

struct Pill {
  const char* label;
  Colour fill, ink;
  bool bar = false;  // a line before the label
};

void Draw_Pill(const PanelPen& pen, const Pill& pill, Box2 at, std::function<void()> act) {
  constexpr float kBar = 14, kLabelAfter = 22;
  auto& plate =
      pen.Press("Pill", at, pill.fill, Mix(pill.fill, {0, 0, 0}, kPillDarkens), std::move(act), PanelPen::kPillCorner);
  const PanelPen on = pen.On(plate.object());
  auto& label = on.Words(pill.label, {0, 0, at.width, at.height}, panel_styles::st_pill);
  label.colour = pill.ink;
  if (!pill.bar) return;
  const float width = pen.Points(label.PreferredWidth(pill.label)), x = (at.width - width - kLabelAfter) / 2;
  on.Plate("Bar", {x, at.height / 2 + 5, kBar, 3}, pill.ink, 1.5f).catches_touches = false;
  pen.Place(label.object(), {x + kLabelAfter, 0, width + 1, at.height});
}

// A long one can be scrolled. Answers the height it takes.
float Draw_Status(const PanelPen& pen, Box2 at, const std::string& status) {
  auto& words = pen.Words(status, at, panel_styles::st_status);
  const float height = pen.Height(words);
  if (height <= kStatusMost) return std::max(height, kStatusLeast);
  words.object().Destroy();
  at.height = kStatusMost;
  pen.On(*pen.Window("Status", at, height).content).Words(status, {0, 0, at.width, height}, panel_styles::st_status);
  return kStatusMost;
}

}  // namespace

struct QVAdminTestingView::Shown {
  // Whatever the shell's looks depend on.
  struct Look {
    bool dark = true, minimised = false, simulated = false, armed = false;
    Tab tab = Journey;
    std::string status;
    int width = 0, height = 0;
    float top = 0, reserve = 0;  // points kept free
    bool operator==(const Look&) const = default;
  } look;
  PanelPalette colours;
  Ref<engine::Object> root, content;
  Ref<engine::ScrollView> body;
  PanelPage page;
  float scrolled = 0;  // canvas units, kept when the shell is drawn anew
  double fresh_armed_until = -1;
  struct {
    double checked = -99;
    bool showing = false;
    float pixels = 0;
  } banner;
  bool fault_reported = false;

  explicit Shown(std::map<std::string, bool, std::less<>>& folds) : page(folds) {}
  PanelPen Pen(engine::Object& on) const { return {on, colours, Scale() / Screen::pixels_per_unit()}; }
  float Top() const { return body->object().find<engine::Rect>()->size().y / 2; }
  float Room() const {
    return std::max(0.0f, content->find<engine::Rect>()->size().y - body->object().find<engine::Rect>()->size().y);
  }
  void Keep_Place() {
    if (content) scrolled = content->position().y - Top();
  }
  void Return_To_Place() { content->set_y(Top() + std::clamp(scrolled, 0.0f, Room())); }
};

QVAdminTestingView::QVAdminTestingView() = default;
QVAdminTestingView::~QVAdminTestingView() = default;

void QVAdminTestingView::OnStart() {
  Check_QVP();
  object().add<engine::Canvas>(engine::Stack::Tester);
  scenarios = Build_Scenarios();
  shown = std::make_unique<Shown>(fold_open);
}

void QVAdminTestingView::OnFrame() {
  Run_Pending_Spawn();
  Attempt([this] { Draw_Panel_GUI(); });
}

void QVAdminTestingView::Close_Panel() { object().Destroy(); }

void QVAdminTestingView::Attempt(const std::function<void()>& act) {
  try {
    act();
  } catch (const std::exception& e) {
    fold_open.clear();
    peeking = false;
    status = "The panel threw (" + engine::TypeName(typeid(e).name()) + ": " + e.what() + ") - every section folded.";
    if (!std::exchange(shown->fault_reported, true)) QVReliability::Report("QVAdminTestingView.OnGUI", e);
  }
}

void QVAdminTestingView::Run_Pending_Spawn() {
  if (!pending_spawn) return;
  try {
    Parking(std::exchange(pending_spawn, nullptr));
  } catch (const std::exception& e) {
    peeking = false;
    status = std::string("That view threw: ") + e.what();
    QVReliability::Report("QVAdminTestingView.Spawn", e);
  }
}

// Drawn anew only where something has changed, and never under a finger: it would lose what it presses.
void QVAdminTestingView::Draw_Panel_GUI() {
  if (!QVTesters::Compiled_On || Finger_On_Screen()) return;
  const Box2 safe = Screen::safe_area();
  const Shown::Look look{!qvP || qvP->dark_mode,
                         peeking,
                         Test_Active(),
                         engine::Time::real_now() < shown->fresh_armed_until,
                         tab,
                         status,
                         Screen::width(),
                         Screen::height(),
                         In_Points(static_cast<float>(Screen::height()) - safe.y - safe.height),
                         In_Points(Bottom_Reserve_Px())};
  const bool anew = !shown->root || look != shown->look;
  shown->Keep_Place();
  if (anew) {
    shown->look = look;
    Draw_Shell();
  }
  if (peeking) return;

  Page page(fold_open);
  constexpr void (QVAdminTestingView::*kTabs[])(Page&) = {
      &QVAdminTestingView::Draw_Journey_Tab, &QVAdminTestingView::Draw_Modes_Tab, &QVAdminTestingView::Draw_Views_Tab};
  (this->*kTabs[tab])(page);
  const bool same = !anew && page.Looks_Like(shown->page);
  shown->page = std::move(page);
  if (!same) Draw_Body();
}

void QVAdminTestingView::Draw_Shell() {
  const Shown::Look& look = shown->look;
  if (shown->root) shown->root->Destroy();
  shown->colours = PanelPalette::Of(qvP && qvP->qv_theming ? &*qvP->qv_theming : nullptr, look.dark);
  const float width = In_Points(static_cast<float>(look.width)), height = In_Points(static_cast<float>(look.height));
  const PanelPen canvas = shown->Pen(object());
  engine::Object& root = canvas.Box("Panel", {0, 0, width, height});
  shown->root = root;
  const PanelPen pen = canvas.On(root);
  if (peeking) {
    pen.Button({"ADMIN", [] {}}, {kMargin, look.top + 10, 104, 40}, panel_styles::st_close,
               [this] { peeking = false; });
    return;
  }
  pen.Plate("Cover", {0, 0, width, height}, {0, 0, 0, 0}, 0);  // the game gets no touch
  pen.Plate("Ground", {0, 0, width, height - look.reserve}, shown->colours.C_Panel, 0);
  const float below = Draw_Header(pen, width);
  shown->body = pen.Window("Body", {kMargin, below, width - 2 * kMargin, height - look.reserve - 4 - below}, 1);
  shown->content = shown->body->content.ref();
}

// Answers where the body begins.
float QVAdminTestingView::Draw_Header(const PanelPen& pen, float width) {
  using namespace panel_styles;
  const Shown::Look& look = shown->look;
  const PanelPalette& c = shown->colours;
  const float inner = width - 2 * kMargin, y = look.top + 12;
  pen.Words("Admin testing view", {kMargin, y, inner - 64, 34}, st_title);
  const float disc = 40;
  Draw_Cross(pen.On(pen.Press(
                           "Close", {width - 60, y - 3, disc, disc}, c.C_CloseBlue, c.C_CloseBlue,
                           [this] { Close_Panel(); }, disc / 2)
                        .object()),
             disc);
  pen.Words(look.simulated ? "* TESTER ON — simulated save" : "* TESTER OFF — this is your real save",
            {kMargin, y + 40, inner, 20}, st_mode)
      .colour = look.simulated ? c.C_Warm : c.C_Cool;

  const float minimise = std::min(inner * 0.34f, 150.0f), restore = inner - minimise - 8;
  Draw_Pill(pen, {"RESTORE TO NORMAL", c.C_WarmFill, c.C_WarmInk}, {kMargin, y + 68, restore, 44},
            [this] { Attempt([this] { Restore_To_Normal(); }); });
  Draw_Pill(pen, {"MINIMISE", c.C_Btn, c.C_Ink, true}, {kMargin + restore + 8, y + 68, minimise, 44}, [this] {
    peeking = true;
    status = "Minimised - tap ADMIN (top left) to come back.";
  });
  Draw_Pill(pen,
            look.armed ? Pill{"TAP AGAIN - CLOSES THE APP", c.C_WarmFill, c.C_WarmInk}
                       : Pill{"FRESH INSTALL AS A NEW PLAYER", c.C_Btn, c.C_Ink},
            {kMargin, y + 120, inner, 44}, [this] { Attempt([this] { Fresh_Install_Pressed(); }); });

  const float wide = (inner - 12) / 3;
  for (const Tab each : {Journey, Modes, Views}) {
    PanelStyle style = st_tab;
    if (each == look.tab) style.ground = &PanelPalette::C_TabOn, style.text = &PanelPalette::C_Accent;
    pen.Button({kTabNames[each], [] {}}, {kMargin + static_cast<float>(each) * (wide + 6), y + 174, wide, 34}, style,
               [this, each] { Choose_Tab(each); });
  }
  if (look.status.empty()) return y + kBodyBelow;
  return y + kBodyBelow + Draw_Status(pen, {kMargin, y + 216, inner, 0}, look.status) + kStatusBelow;
}

void QVAdminTestingView::Draw_Body() {
  for (engine::Object* old : shown->content->children()) old->Destroy();
  const PanelPen pen = shown->Pen(*shown->content);
  const auto rect = shown->content->find<engine::Rect>();
  const float height = pen.Page(shown->page, pen.Points(rect->size().x), [this](std::size_t part, std::size_t button) {
    const auto press = shown->page.parts()[part].buttons[button].press;
    Attempt([&press] { Parking(press); });
  });
  rect->set_size({rect->size().x, pen.Units(height + kUnderBody)});
  shown->Return_To_Place();
}

void QVAdminTestingView::Choose_Tab(Tab chosen) {
  if (tab == chosen) return;
  tab = chosen;
  Scroll_To_Top();
}

void QVAdminTestingView::Scroll_To_Top() {
  if (shown->body) shown->body->set_place(0);
}

void QVAdminTestingView::Fresh_Install_Pressed() {
  const double now = engine::Time::real_now();
  if (now >= shown->fresh_armed_until) {
    shown->fresh_armed_until = now + kFreshArmedFor;
    status =
        "Tap again within 4 s: your save is parked, the app closes and reopens as a brand-new player. RESTORE TO "
        "NORMAL brings everything back.";
    return;
  }
  shown->fresh_armed_until = -1;
  if (const Scenario* fresh = Find_Scenario("Fresh install"))
    Apply_And_Quit(*fresh);
  else
    status = "The Fresh install scenario is missing - nothing was changed.";
}

// The banner stays in view. It is measured once a second.
float QVAdminTestingView::Bottom_Reserve_Px() {
  auto& banner = shown->banner;
  if (const double now = engine::Time::real_now(); now - banner.checked > kBannerEvery) {
    banner = {now};
    const auto ads = qvP ? qvP->qv_google_ads_manager : nullptr;
    banner.showing = ads && ads->isBannerShowing;
    const auto height = banner.showing ? ads->Banner_Height() : std::nullopt;
    if (height && *height > 1 && *height < kBannerAtMost * static_cast<float>(Screen::height()))
      banner.pixels = *height;
  }
  const float own = !banner.showing ? 0 : banner.pixels > 1 ? banner.pixels : MinBottomPoints * Scale();
  return Screen::safe_area().y + own + BottomMarginPoints * Scale();
}

}  // namespace QV
