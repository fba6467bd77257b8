#include <map>
#include <stdexcept>

#include "base/numbers.h"
#include "platform/ads_stand_in.h"
#include "platform/stand_ins.h"

namespace platform {
namespace {

constexpr int kLateFrames = 120;

// Words joined by + add up on a default Manner: "fail+late" sets both failure and a wait of 120
// frames. "ok" changes nothing, so "fail+ok" still fails.
Manner MannerOf(const std::string& words) {
  Manner manner;
  for (const auto& word : QV::Policy::Split(words, '+')) {
    if (word == "fail")
      manner.succeeds = false;
    else if (word == "late")
      manner.frames = kLateFrames;
    else if (word == "twice")
      manner.times = 2;
    else if (word == "never")
      manner.times = 0;
    else if (word == "thread")
      manner.other_thread = true;
    else if (word != "ok")
      throw std::invalid_argument("ok, fail, late, twice, never or thread expected");
  }
  return manner;
}

// Full-screen ads also tell by a word how they are watched.
void InstructAds(AdsStandIn& ads, AdFormat format, const Manner& manner, const std::string& text) {
  ads.exists = true;
  ads.loads[format] = manner;
  // The manner is kept for each format, but showing is shared by all of them: the latest
  // instruction decides how ads of every format are watched. All four fields are set each time, so
  // no earlier word lingers.
  ads.showing.succeeds = text != "unshown";
  ads.showing.times = text == "silent" ? 0 : 1;
  ads.showing.earns = text != "left";
  ads.showing.reward_late = text == "rewarded_late" ? 2 : 0;
}

// The player answers in that manner when asked. By a word the phone's own switch is off, by a number that one was
// tapped.
void InstructNotifications(NotificationsStandIn& notifications, const Manner& manner, const std::string& text) {
  notifications.exists = true;
  notifications.manner = manner;
  notifications.allowed = text != "off";
  if (const auto opened = QV::Policy::ParseInt(text)) notifications.Tap(*opened);
}

}  // namespace

void Instruct(const std::string& service, const std::string& answer) {
  // Without a blank the position becomes the length. "late" gives 4, so the whole of it is the
  // manner and the text is empty; "ok drawn" gives 2, and the text starts at 3.
  const auto blank = std::min(answer.find(' '), answer.size());
  const Manner manner = MannerOf(answer.substr(0, blank));
  const std::string text = answer.substr(std::min(blank + 1, answer.size()));
  const StandIns all = StandIns::Get();
  const std::map<std::string, std::function<void()>> services{
      {"remote_config",
       [&] {
         all.remote_config.services = text.empty() ? "Available" : text;
         all.remote_config.manner = manner;
       }},
      {"analytics", [&] { all.analytics.fails = !manner.succeeds; }},
      {"push", [&] { all.push.manner = manner, all.push.token = text; }},
      {"notifications", [&] { InstructNotifications(all.notifications, manner, text); }},
      {"ads", [&] { all.ads.exists = manner.succeeds, all.ads.start = manner, all.ads.drawn = text == "drawn"; }},
      {"consent", [&] { all.ads.consent = manner, all.ads.consents = text != "refused"; }},
      {"banner", [&] { all.ads.exists = true, all.ads.banners = manner, all.ads.collapsible = text != "plain"; }},
      {"interstitial", [&] { InstructAds(all.ads, AdFormat::Interstitial, manner, text); }},
      {"rewarded", [&] { InstructAds(all.ads, AdFormat::Rewarded, manner, text); }},
      {"app_open", [&] { InstructAds(all.ads, AdFormat::AppOpen, manner, text); }},
      {"games", [&] { all.games.exists = true, all.games.manner = manner; }},
      {"review", [&] { all.review.exists = true, all.review.manner = manner; }},
      {"share_sheet",
       [&] {
         all.share_sheet.exists = true, all.share_sheet.manner = manner,
         all.share_sheet.target = text.empty() ? std::nullopt : std::optional(text);
       }},
      {"install_referrer", [&] { all.install_referrer.manner = manner, all.install_referrer.referrer = text; }},
      {"http", [&] { all.http.manner = manner, all.http.answer.body = text; }},
  };
  const auto found = services.find(service);
  // Thrown before any setting is touched, just like the complaint about an unknown word in the
  // manner.
  if (found == services.end()) throw std::invalid_argument("no such service: " + service);
  found->second();
}

}  // namespace platform
