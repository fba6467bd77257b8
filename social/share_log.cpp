// What the console tells of every step of a share.
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/secure_prefs.h"
#include "engine/device.h"
#include "engine/engine.h"
#include "platform/device.h"
#include "platform/services.h"
#include "policy/rules/retention_policies.h"
#include "progress/rules/challenge_links.h"
#include "progress/rules/medals.h"
#include "remote/policy_bridge.h"
#include "social/own_promos.h"
#include "social/share_manager.h"

namespace QV {
namespace {

using Policy::Text;

// " name=value name=value"
struct Values {
  // Each pair brings its own leading space, so the text can follow a word or a " |" without a
  // separator.
  std::string text;
  Values& operator()(std::string_view name, const std::string& value) {
    text.append(" ").append(name).append("=") += value;
    return *this;
  }
  // Needed for string literals: for them the template below would be a better match than the
  // std::string overload, and they would go through Text.
  Values& operator()(std::string_view name, const char* value) { return (*this)(name, std::string(value)); }
  template <class T>
  Values& operator()(std::string_view name, T value) {
    return (*this)(name, Text(value));
  }
};

std::string Seconds(double value) { return Policy::Fixed(value, 2); }

std::string Phone(const QVPreferences& state) {
  const engine::Device& device = engine::Device::Get();
  return Values()("dark", state.dark_mode)("screen",
                                           Text(engine::Screen::width()) + "x" + Text(engine::Screen::height()))(
             "platform", device.android() ? "Android" : "IPhonePlayer")(
             "os", platform::Services::Get().device->System())("app", device.app_version)
      .text;
}

std::string Asks(const QVPreferences& state) {
  return Values()("share_prompt_counter", state.share_prompt_counter)("last_share_level", state.last_share_level)(
             "promo_share_counter", state.promo_share_counter)("prompt_share_jj", state.prompt_share_jj)(
             "user_has_shared", state.user_has_shared)("reward_granted", QVPromos::Unlocked("colors"))
      .text;
}

// Without a share policy, remote_link reads as on and strip_remote as off, so a missing policy
// looks different from one that disables links.
std::string Links(const Ref<QVPreferences>& state) {
  const auto* share = QVPolicyBridge::ShareFor(state);
  return Values()("challenge_emit", Policy::ChallengeLink::EmitEnabled)("remote_link",
                                                                        !share || share->share_challenge_link_enabled)(
             "strip_remote", share && share->share_strip_enabled)("card_focused", true)
      .text;
}

}  // namespace

// The medal is written as its number with the name in brackets, or as the bare number when NameFor
// gives an empty name.
std::string QVShareManager::Standing_For_Log() {
  const QVPreferences& state = *qvP;
  const int medal = state.Current_Medal_Level();
  const std::string name(Policy::MedalArc::NameFor(medal));
  return Values()("level", state.current_level)("last_level", state.last_level)("passed", state.level_passed)(
             "failed", state.level_failed)("tries_on_level", Tries_On_Level(state.current_level))(
             "medal", Text(medal) + (name.empty() ? "" : "(" + name + ")"))("next_medal", state.Next_Medal_Level())(
             "streak", state.play_streak)("rank", state.user_current_rank)
      .text;
}

// Builds one line from the stage, the caller's detail, the player's standing, the state of the
// composed text, the ask counters, the links and the phone. It runs in the middle of sharing, so a
// standard exception thrown while the line is built ends here and the share goes on.
void QVShareManager::Log_Share_Event(std::string_view stage, std::string_view detail) {
  try {
    const double now = engine::Time::real_now();
    // share_trigger_at is -1 until the first share of this manager, which prints as "-". A trigger
    // at 10.00 and a log at 12.50 print "2.50s".
    const std::string since = share_trigger_at < 0 ? "-" : Seconds(now - share_trigger_at) + "s";
    std::string line = "jj 2 share [jj] stage=";
    // append returns the line itself, so the pairs are added to the same string. The same idiom is
    // used for the detail below.
    line.append(stage) += Values()("t", Policy::FormatDate(engine::Clock::Local(), "HH:mm:ss.fff"))("rt", Seconds(now))(
                              "since_trigger", since)
                              .text;
    line.append(" | ").append(detail) += " |" + Standing_For_Log();
    line += " |" + Values()("medal_moment", medal_moment_share)("sharing_screenshot", sharing_screenshot)(
                       "compose_branch", last_compose_branch)("compose_claim", last_compose_claim)
                       .text;
    line += " |" + Asks(*qvP) + " |" + Links(qvP);
    // The links and the subject are worked out anew for each log line. They describe the moment of
    // logging, and in a late result they may differ from what was sent; Log_Share_Config puts the
    // values actually sent into the detail.
    line += Values()("store_url", Store_Url())("share_url", Share_Url_For_Current_Level())(
                "subject_now", "'" + Share_Subject_For_Current_Level() + "'")
                .text;
    // The line is handed over once it is complete, so a failure above leaves no half line in the
    // console.
    engine::Log(line + " |" + Phone(*qvP));
  } catch (const std::exception&) {  // a share never fails over its log
  }
}

// Expects the share exactly as it will be sent. The path becomes the stage, and the picture is
// logged only as a file count of 1 or 0.
void QVShareManager::Log_Share_Config(std::string_view path, const platform::Share& share) {
  Log_Share_Event(path, "url=" + share.url + " subject='" + share.subject + "' text='" + share.text +
                            "' files=" + Text(share.picture ? 1 : 0));
}

// Works out the current link and logs it as a share with no text, subject or picture. No sheet is
// opened and no share is counted.
void QVShareManager::Prefetch_Link_Preview() {
  engine::Guard("QVShareManager.Prefetch_Link_Preview",
                [this] { Log_Share_Config("prefetch", {.url = Share_Url_For_Current_Level()}); });
}

}  // namespace QV
