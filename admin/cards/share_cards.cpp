#include "social/share_cards.h"

#include "admin/admin_testing_view.h"
#include "admin/forced.h"
#include "admin/page.h"
#include "admin/tester_choice.h"
#include "base/numbers.h"
#include "core/install.h"
#include "core/preferences.h"
#include "core/today.h"
#include "policy/rules/core_policy.h"
#include "progress/rules/share_asks.h"
#include "progress/rules/share_cards.h"
#include "remote/policy_bridge.h"
#include "social/share_manager.h"
#include "social/share_phrases.h"

namespace QV {
namespace {

using Policy::PassShare, Policy::ShareCardV2, Policy::TenureShare, Policy::Text;

constexpr float kHeight = 42;
constexpr const char *kDesign = "force_share_card_design", *kPass = "force_pass_share", *kTenure = "force_tenure_share";

struct Design {
  const char *label, *chosen, *reading;
};
constexpr Design kDesigns[] = {
    {"DESIGN AUTO", "Card design: AUTO - this install's sharecard718 arm decides.", "AUTO"},
    {"DESIGN V2", "Card design: V2 - the minimal card, square-on preview.", "FORCED V2"},
    {"DESIGN TODAY", "Card design: TODAY'S - the 13 Oct card, the holdout's.", "FORCED TODAY'S"}};

struct Sample {
  const char *label, *kind, *what;
};
constexpr Sample kSamples[] = {{"LEVEL CARD", "level", "Level card (the board of the last level you passed)"},
                               {"MEDAL CARD", "medal", "Medal card (your highest medal)"},
                               {"STREAK CARD", "streak", "Streak card (your streak)"},
                               {"ANNIVERSARY", "anniversary", "Anniversary card (your years of jj 2; 1 under a year)"},
                               {"PROGRESS CARD", "progress", "Progress card (the level you are on, as it starts)"},
                               {"NEAR-MISS CARD", "close", "Near-miss card (your last 1-2 dot fail, as it happened)"}};

void Forget(std::initializer_list<const char*> keys) {
  for (const char* key : keys) ZSecurePrefs::DeleteKey(key);
  ZSecurePrefs::Save();
}

std::string Or_Off(bool on, const std::string& text, const char* off = "off (remote)") { return on ? text : off; }

}  // namespace

// A moment of that kind, shared as players share it.
void QVAdminTestingView::Share_Real_Card(std::string_view kind, const char* what) {
  const auto sample = QVShareCards::Try_Sample(qvP, kind);
  if (!sample.missing.empty())
    status = sample.missing;
  else
    Share_Test_Card(sample.moment, what);
}

void QVAdminTestingView::Share_Test_Card(const Policy::ShareCards::Moment& moment, const char* what) {
  Spawn_Test(what, [this, moment] {
    if (qvP->qv_share_manager->Share_Card(moment, "admin")) return;
    status = "Could not draw the card (cards off, or see the console).";
    peeking = false;
  });
}

void QVAdminTestingView::Draw_Share_Cards_Card(Page& page, const Menu&) {
  page.Card();
  Draw_Share_Readings(page);
  const bool sharing = qvP && qvP->qv_share_manager;
  const auto share = [&](const char* label, std::function<void()> act) {
    return PanelButton{label, [sharing, act] {
                         if (sharing) act();
                       }};
  };
  page.Buttons({{"PHRASE AUTO",
                 [this] {
                   QVSharePhrases::Admin_Auto();
                   status = "Phrases: AUTO - 70% normal, 30% edgy, 20% of shares with none.";
                 }},
                {"NO PHRASE",
                 [this] {
                   QVSharePhrases::Admin_None();
                   status = "Phrases: none - the band says 'PLAY JJ 2' (the holdout's card).";
                 }},
                {"NEXT PHRASE", [this] {
                   status = "Next card's phrase " + QVSharePhrases::Admin_Next(qvP) + " - press a card below.";
                 }}});
  std::vector<PanelButton> designs, samples;
  for (int i = 0; i < 3; ++i)
    designs.push_back({kDesigns[i].label, [this, i] {
                         Store_Choice(kDesign, i);
                         status = kDesigns[i].chosen;
                       }});
  for (const Sample& sample : kSamples)
    samples.push_back(share(sample.label, [this, &sample] { Share_Real_Card(sample.kind, sample.what); }));
  samples.push_back(share("SHARE BUTTON", [this] {
    Share_Test_Card(QVShareCards::Latest_Or_Progress(qvP),
                    "What SHARE sends now (unshared moment, near miss, latest, progress)");
  }));
  page.Buttons(std::move(designs));
  for (const auto& [first, last] : {std::pair{0, 3}, {3, 5}, {5, 7}})
    page.Buttons({samples.begin() + first, samples.begin() + last}, kHeight);
  page.Buttons({share("FIRST-WALL INVITE", [this] { Invite_To_First_Wall(); }),
                {"RESET MOMENTS",
                 [this] {
                   QVShareCards::Reset_For_Test();
                   status =
                       "Share-card moments and boards cleared: SHARE sends the progress card until the next wall, "
                       "medal or near miss.";
                 }}},
               kHeight);
  Draw_Pass_Share(page);
  Draw_Tenure_Share(page);
  page.Note(
      "Each card button minimises the panel to ADMIN and runs the real share: the card’s preview, then the share sheet "
      "(on iOS Save Image keeps a copy). ADMIN comes back. Dark mode in Settings shows the dark cards.\n\nIn play, a "
      "pass with " +
      Text(Core().share_card_min_tries) +
      " or more tries (the journey scenarios D1 / D2 at L31) or a medal lights the SHARE badge, and SHARE sends that "
      "card from the real board. Dying with 1-2 dots left makes SHARE send the near miss. The medal ceremony and the "
      "streak view send their own.\n\nPASS SHARE: FORCE shows the SHARE pill on every pass; otherwise it comes only on "
      "a pass with " +
      Text(Core().pass_share_min_tries) + " or more tries, at most once a day.");
  page.End_Card();
}

void QVAdminTestingView::Draw_Share_Readings(Page& page) {
  const Policy::CorePolicy& core = Core();
  const int forced = QVTesters::Choice(kDesign);
  const Design& design = kDesigns[forced == 1 || forced == 2 ? forced : 0];
  page.Reading("cards",
               Or_Off(core.share_cards, "ON - every share sends a card", "off - the 7.1.6 text / screenshot shares"));
  page.Reading("theme", std::string(qvP && qvP->dark_mode ? "DARK" : "LIGHT") + " (follows the dark mode setting)");
  page.Reading("moment",
               "a pass with " + Text(core.share_card_min_tries) + "+ tries, or a medal, lights SHARE's badge");
  page.Reading("first wall", Or_Off(core.share_card_first_wall_invite, "ON - the L31 card opens once by itself",
                                    "off (remote) - test it below"));
  page.Reading("board", Or_Off(core.share_card_real_board, "REAL - the board as it stood at the pass / collision",
                               "off (remote) - the drawn ring"));
  page.Reading("near miss", Or_Off(core.share_card_near_miss, "SHARE right after dying with " +
                                                                  Text(core.share_card_near_miss_left) +
                                                                  " or fewer dots left sends it (never offered)"));
  page.Reading("latest", QVShareCards::Readout(qvP));
  page.Reading("phrase",
               core.share_phrases ? QVSharePhrases::Admin_Readout(qvP) : "off (remote) - no \"Share jj 2 with\" line");
  page.Reading("card design",
               std::string(design.reading) + " - this install's arm: " +
                   std::string(ShareCardV2::ArmFor(QVPolicyBridge::CoreFor(qvP), QVInstall::Id())) + " (" +
                   Or_Off(core.share_card_v2_enabled, Text(core.share_card_v2_percent) + "% v2", "v2 off (remote)") +
                   ")");
}

void QVAdminTestingView::Invite_To_First_Wall() {
  const auto sample = QVShareCards::Try_Sample(qvP, "level");
  if (!sample.missing.empty()) {
    status = sample.missing;
    return;
  }
  Spawn_Test("First-wall invite: the level card opens by itself in 1.2 s, as after the pass",
             [this, moment = sample.moment] {
               qvP->qv_share_manager->Share_Card_After(moment, 1.2f, "admin_first_wall_invite", {});
             });
}

void QVAdminTestingView::Draw_Pass_Share(Page& page) {
  const Policy::CorePolicy& core = Core();
  const std::string tries = Text(core.pass_share_min_tries), most = Text(core.pass_share_max_offers);
  const bool forced = QVTesters::Forced(kPass), today = ZSecurePrefs::GetString("pass_share_last_day") == Today();
  page.Reading("pass SHARE",
               Or_Off(core.pass_share_enabled,
                      "a pass with " + tries + "+ tries, once a day, " + most + " ever (simple mode); the pass +" +
                          Policy::Fixed(PassShare::ExtraSeconds(&core), 1) + " s",
                      "off (remote) - FORCE still shows it"));
  page.Reading("this device", forced ? "FORCED - SHARE on every pass, caps untouched"
                                     : Text(ZSecurePrefs::GetInt("pass_share_offers")) + " of " + most + " offered" +
                                           (today ? ", one today already" : ", none today"));
  page.Buttons({{forced ? "PASS SHARE: FORCED" : "PASS SHARE: FORCE",
                 [=, this] {
                   status = Flip(kPass) ? "Pass SHARE FORCED: pass any level - the SHARE pill shows and the pass runs "
                                          "longer. Tap SHARE: the menu opens the card. No relaunch needed."
                                        : "Pass SHARE follows its gates again: " + tries + "+ tries, once a day, " +
                                              most + " ever.";
                 }},
                {"RESET PASS SHARE",
                 [=, this] {
                   Forget({"pass_share_last_day", "pass_share_offers"});
                   status = "Pass SHARE caps cleared: the next pass with " + tries + "+ tries offers it.";
                 }}},
               kHeight);
}

void QVAdminTestingView::Draw_Tenure_Share(Page& page) {
  const Policy::CorePolicy& core = Core();
  const bool forced = QVTesters::Forced(kTenure);
  const std::string arm(TenureShare::ArmFor(QVPolicyBridge::CoreFor(qvP), QVInstall::Id()));
  page.Reading("tenure SHARE",
               Or_Off(core.tenure_share_enabled,
                      "streak " + Policy::Join(core.tenure_share_streak_days, "/") + " + anniversary, " +
                          Text(core.tenure_share_percent) + "% of installs, " + Text(core.tenure_share_window_days) +
                          "-day window, " + Text(core.tenure_share_min_days_between) + " days apart",
                      "off (remote) - FORCE still asks"));
  page.Reading("this device", (forced ? "FORCED - asks on the next arrival after a pass" : "arm " + arm) + ", streak " +
                                  Text(qvP ? qvP->play_streak : 0) + ", " + Text(QVShareCards::Years_Installed()) +
                                  " yr, asked streak [" + ZSecurePrefs::GetString("tenure_share_streak_asked") +
                                  "] years [" + ZSecurePrefs::GetString("tenure_share_years_asked") + "]");
  page.Buttons(
      {{forced ? "TENURE SHARE: FORCED" : "TENURE SHARE: FORCE",
        [this] {
          status = Flip(kTenure) ? "Tenure SHARE FORCED: pass a level - the menu asks with your streak card (the "
                                   "anniversary card on an install a year old or more). Held by the D3 share reveal: "
                                   "use JOURNEY DAY D3+."
                                 : "Tenure SHARE follows its gates again.";
        }},
       {"RESET TENURE SHARE",
        [this] {
          Forget({"tenure_share_streak_asked", "tenure_share_years_asked", "tenure_share_last_day"});
          status = "Tenure SHARE record cleared: a due milestone or anniversary asks on the next arrival after a pass.";
        }}},
      kHeight);
}

}  // namespace QV
