/*
 * Carries events and the player's profile to the backend, holding the events in local storage
 * while they wait. Recording just appends to the stored queue; start, a timer, pause, quit and the
 * first resume of a new day ask for a send, and all of them pass one gate that lets a single
 * request run at a time. A coroutine posts the batch, waits for the answer, then removes what was
 * sent or sets a retry time. Pause and resume also close, pay and reopen play sessions, with
 * resume measuring against what pause noted.
 */
#include "telemetry/supabase_sync.h"

#include <algorithm>
#include <limits>
#include <memory>
#include <optional>
#include <stdexcept>

#include "base/numbers.h"
#include "core/ddol.h"
#include "core/install.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "core/today.h"
#include "engine/guard.h"
#include "engine/routine.h"
#include "engine/time.h"
#include "journal/journey_funnel.h"
#include "journal/rules/journal_texts.h"
#include "platform/http.h"
#include "platform/services.h"
#include "policy/rules/core/launch.h"
#include "policy/rules/retention_policies.h"
#include "progress/fail_adapt.h"
#include "progress/sticky_monkey.h"
#include "progress/xp.h"
#include "remote/policy_bridge.h"
#include "telemetry/rules/sync_rules.h"
#include "telemetry/rules/sync_wire.h"

namespace QV {
namespace {

using engine::Clock, engine::Guard;
using Policy::QueueWrapper, Policy::SyncRules, Policy::Text;

constexpr int kMinSecondsBetween = 900, kFlushSeconds = 60;
// Half of QueueWrapper::MaxQueued, so an early send has room to succeed before Add starts dropping
// the oldest events.
constexpr std::size_t kFullQueue = 100;  // goes before its time
constexpr double kLongestWait = 60;      // seconds for an answer, other requests before this one included
constexpr int kLongestSession = 86'400;

constexpr Stored<std::string> kQueue{QVSupabaseSync::QueueKey}, kLastSend{QVSupabaseSync::LastSendKey},
    kLastLandedDay{QVSupabaseSync::LastLandedDayKey}, kNewDaySendTry{QVSupabaseSync::NewDaySendTryKey};
constexpr Stored<int> kEventSeq{QVSupabaseSync::EventSeqKey};

Ref<QVSupabaseSync> instance;

// What the backend said to a batch that it did not take, for the testers' log.
std::string BodyNote(std::string_view whole) {
  if (whole.empty()) return "";
  constexpr std::size_t kSaid = 300, kLongestSecret = 1000;
  // The cut leaves 1000 characters beyond the 300 that are shown, so a secret that begins near the
  // end of those 300 is still whole when it is replaced. Cutting to 300 first could leave part of
  // one in the log.
  std::string body = Policy::FirstCharacters(whole, kSaid + kLongestSecret);  // it may be megabytes
  for (const std::string& secret : {QVSupabaseSync::AnonKey, QVSupabaseSync::ProjectUrl})
    Policy::ReplaceAll(body, secret, "*");
  // Line breaks become blanks so that the note stays on one log line.
  std::ranges::replace_if(
      body, [](char c) { return c == '\n' || c == '\r'; }, ' ');
  return " BODY=" + Policy::FirstCharacters(body, kSaid);
}

}  // namespace

// --- what everybody calls

void QVSupabaseSync::Ensure(State state) {
  // Later calls do nothing while the first object lives, so callers need not keep track.
  if (!Configured() || instance) return;
  engine::Object::Build("QV_Supabase_Sync", {}, [&](engine::Object& object) {
    object.Keep();
    auto& sync = object.add<QVSupabaseSync>();
    sync.qvP = state;
    instance = sync;
  });
}

bool QVSupabaseSync::Record_Durable(State state, std::string_view event, int value) {
  if (!Configured() || !state) return false;
  return Guard("QVSupabaseSync.Record_With", false, [&] {
    QueueWrapper queue = Load_Queue();
    queue.Add({.event_id = engine::Random::Guid(),
               .name = std::string(event),
               .level = state->current_level,
               .day_of_life = QVInstall::Day_Of_Life(),
               .fail_count = state->fail_count,
               .value = value,
               .client_ts = Policy::FormatInstant(Clock::Utc()),
               .seq = Next_Event_Seq()});
    // True means the event was read back from storage, not that it was sent.
    return Save_Queue(queue);
  });
}

// --- the queue. It is read afresh by every operation: events may come while a batch is under way.

QueueWrapper QVSupabaseSync::Load_Queue() { return QueueWrapper::Read(kQueue.Get()); }

bool QVSupabaseSync::Save_Queue(const QueueWrapper& queue) {
  return Guard("QVSupabaseSync.Save_Queue", false, [&] {
    const std::string text = queue.Json();
    kQueue.Set(text);
    ZSecurePrefs::Save();
    // Reading the text back tells the caller whether the store really holds it.
    return kQueue.Get() == text;
  });
}

int QVSupabaseSync::Next_Event_Seq() { return kEventSeq.Raise(); }  // saved with the event

// --- sending

int QVSupabaseSync::Seconds_Between_Sends() const {
  const Policy::LaunchCore* core = QVPolicyBridge::CoreFor<Policy::LaunchCore>(qvP);
  // Until the launch policy is there, the install day gets the normal interval too.
  if (!core) return kMinSecondsBetween;
  return SyncRules::SecondsBetweenSends(QVInstall::Day_Of_Life(), core->install_day_send_seconds, kMinSecondsBetween);
}

void QVSupabaseSync::Try_Send(bool force) {
  // The flag keeps a second batch from starting while the first still waits, which would send the
  // same queued events twice.
  if (!Configured() || sending || !qvP) return;
  Guard("QVSupabaseSync.Try_Send", [&] {
    QueueWrapper queue = Load_Queue();
    // An empty queue is no reason to stay silent if the journey map has entries: the batch then
    // carries the profile without events.
    if (queue.items.empty() && QVJourneyFunnel::Journey_Map().empty()) return;
    // A forced send skips both the retry wait and the interval, but not the checks above.
    if (!force) {
      const Policy::DateTime now = Clock::Utc();
      if (now < retry_after_utc_) return;
      const auto last = Policy::ParseInstant(kLastSend.Get());
      // A last send that lies ahead was stamped by a wrong clock: it holds nothing back.
      const bool recent = last && now >= *last && now.SecondsSince(*last) < Seconds_Between_Sends();
      // With a 900 second interval and a send 400 seconds ago, 99 events wait and 100 go. The
      // retry wait above holds even a full queue back, so a failing backend is not asked at every
      // tick.
      if (recent && queue.items.size() < kFullQueue) return;
    }
    Run(Send(this, std::move(queue)));
  });
}

// Both parameters are taken by value: the coroutine's frame then owns them across the waits, long
// after Try_Send has returned.
engine::Routine QVSupabaseSync::Send(Ref<QVSupabaseSync> self, QueueWrapper queue) {
  // Clearing the flag in a destructor covers every way out, an exception or a destroyed coroutine
  // included. A flag left set would block all later sends.
  struct Busy {
    Ref<QVSupabaseSync> sync;
    explicit Busy(const Ref<QVSupabaseSync>& s) : sync(s) { sync->sending = true; }
    ~Busy() {
      if (sync) sync->sending = false;
    }
  } const busy(self);

  // Shared with the callback, because an answer may arrive after the wait below has been given up
  // and this frame is gone.
  const auto answer = std::make_shared<std::optional<platform::HttpAnswer>>();
  platform::Services::Get().http->Send(
      {.url = ProjectUrl + "/functions/v1/ingest",
       .method = "POST",
       .headers = {"Content-Type: application/json", "apikey: " + AnonKey, "Authorization: Bearer " + AnonKey},
       .body = Policy::BatchJson(QVInstall::Id(), self->Snapshot(), queue.items),
       .timeout = Reply_Timeout},
      [answer](const platform::HttpAnswer& given) { *answer = given; });
  for (const double until = engine::Time::real_now() + kLongestWait; !*answer && engine::Time::real_now() < until;)
    co_await engine::NextFrame{};

  // Silence gets an empty body, which IngestReply::Read takes as nothing accepted, so the events
  // stay and the retry wait begins.
  const platform::HttpAnswer reply =
      answer->value_or(platform::HttpAnswer{.status = 0, .body = "", .error = "no answer"});
  const auto verdict = Policy::IngestReply::Read(reply.ok(), reply.body);
  // Kept apart from the drain: with some events refused the profile has still landed, and the
  // new-day send is not needed again today.
  if (verdict.ProfileLanded) kLastLandedDay.Set(Today());
  if (verdict.Drain) {
    // The queue is loaded again because events may have been recorded during the wait. If 5 were
    // sent and 2 came meanwhile, those 2 remain; saving from the old copy would lose them.
    QueueWrapper left = Load_Queue();
    left.Remove(queue.items);
    Save_Queue(left);
    kLastSend.Set(Policy::FormatInstant(Clock::Utc()));
    self->send_failures_ = 0;
    self->retry_after_utc_ = {};
  } else {
    // Saturating, so a long outage cannot overflow the count; the wait after the second failure is
    // 120 seconds.
    self->send_failures_ = Policy::SaturatingAdd(self->send_failures_, 1);
    self->retry_after_utc_ = Clock::Utc().AddSeconds(SyncRules::BackoffSeconds(self->send_failures_));
  }
  // Needed after Save_Queue too, since the landed day and the time of the last send are set
  // outside it.
  ZSecurePrefs::Save();

  const std::string sent = Text(static_cast<int>(queue.items.size())), ok = Text(reply.ok());
  const std::string error = reply.error.empty() ? "status " + Text(reply.status) : reply.error;
  self->qvP->Debug("QVSupabaseSync - sent " + sent + " events, ok=" + ok + " failed=" + Text(verdict.Failed) +
                   " drained=" + Text(verdict.Drain) + (reply.ok() ? "" : " (" + error + ")"));
  QVTestLog::Line(
      "INGEST", "sent=" + sent + " ok=" + ok + " code=" + Text(reply.status) + " failed=" + Text(verdict.Failed) +
                    (verdict.Drain ? " (drained)"
                                   : " KEPT, retry in " + Text(SyncRules::BackoffSeconds(self->send_failures_)) + "s" +
                                         (reply.ok() ? "" : " ERROR=" + error) + BodyNote(reply.body)));
}

// --- the player comes and goes

void QVSupabaseSync::OnCreate() { session_started_ = engine::Time::real_now(); }

void QVSupabaseSync::OnStart() {
  QVJourneyFunnel::Session_Started(qvP);
  Begin_Session();
  QVJourneyFunnel::Check_Abandoned_Ad(qvP);
  // Unforced, so a quick restart still respects the interval. The timer asks every 60 seconds, and
  // Try_Send decides whether a batch is due.
  Try_Send(false);
  Repeat("Periodic_Flush", kFlushSeconds, [this] { Try_Send(false); });
}

void QVSupabaseSync::OnPause(bool paused) {
  if (!paused) {
    // The play clock starts afresh, or the time away would be paid as play.
    session_started_ = engine::Time::real_now();
    Resume_Session();
    return Send_If_New_Day();
  }
  // Noted before the session closes; Resume_Session later measures the absence and the change of
  // day against these values.
  paused_at_utc_ = Clock::Utc();
  paused_on_local_day_ = Local_Day();
  paused_for_overlay_ = Overlay_Up();
  QVFailAdapt::App_Paused(qvP, paused_for_overlay_);
  Close_Session();
  // Forced, because the app may not come back from a pause. During an ad the send is left out.
  if (!QVJourneyFunnel::Ad_In_Progress()) Try_Send(true);
}

void QVSupabaseSync::OnQuit() {
  Close_Session();
  Try_Send(true);
}

bool QVSupabaseSync::Overlay_Up() const {
  return QVJourneyFunnel::Ad_In_Progress() || (qvP && qvP->qv_ddol && qvP->qv_ddol->ignoreFocus);
}

void QVSupabaseSync::Close_Session() {
  if (!Configured() || !qvP) return;
  Guard("QVSupabaseSync.Close_Session", [&] {
    // A quit after a pause finds the session closed: that stretch of play has been paid.
    if (!QVJourneyFunnel::Session_Telemetry_Close(qvP, Overlay_Up()) || QVJourneyFunnel::Ad_In_Progress()) return;
    const double seconds = engine::Time::real_now() - session_started_;
    Pay_Session(Policy::RoundHalfEven(std::clamp<double>(seconds, 0, kLongestSession)));
  });
}

void QVSupabaseSync::Resume_Session() {
  const bool pause_seen = paused_at_utc_ != Policy::DateTime();
  int away = -1;
  if (pause_seen) {
    const double seconds = Clock::Utc().SecondsSince(paused_at_utc_);
    constexpr int kMost = std::numeric_limits<int>::max();
    // -1 stands for an unknown absence: no pause seen, or a clock that ran backwards. The upper
    // bound is tested before the cast, since casting a double beyond int's range is undefined.
    away = seconds < 0 ? -1 : seconds < kMost ? static_cast<int>(seconds) : kMost;
  }
  // The day is compared apart from the length: a pause at 23:59 and a resume at 00:01 are 120
  // seconds away, yet on a new day.
  if (QVJourneyFunnel::Session_Resumed(qvP, pause_seen, away, paused_for_overlay_,
                                       pause_seen && Local_Day() != paused_on_local_day_))
    Begin_Session();
  // The default time means that no pause is pending, so a further resume does not count the same
  // absence twice.
  paused_at_utc_ = {};
  paused_for_overlay_ = false;
}

void QVSupabaseSync::Begin_Session() {
  QVFailAdapt::Session_Reset();
  QVStickyMonkey::Note_Session(qvP);
}

void QVSupabaseSync::Pay_Session(int seconds) {
  const Policy::XpPolicy* xp = QVPolicyBridge::XpFor(qvP);
  if (!xp || !xp->enabled || seconds < xp->real_session_seconds) return;
  // The daily cap is set in sessions but passed on in points: 10 per session and 3 sessions make
  // 30.
  QVXp::Award_Capped(qvP, xp->per_real_session, xp->real_sessions_cap_per_day * xp->per_real_session, "sessions");
}

void QVSupabaseSync::Send_If_New_Day() {
  if (!Configured() || !qvP) return;
  const std::string today = Today();
  if (!SyncRules::ShouldSendOnResume(kLastLandedDay.Get(), kNewDaySendTry.Get(), today)) return;
  // Noted before the send, so a failure does not bring a forced send at every resume that day; the
  // timer takes over the retries.
  kNewDaySendTry.Set(today);
  ZSecurePrefs::Save();
  QVTestLog::Line("INGEST", "new-day resume send " + today);
  Try_Send(true);
}

}  // namespace QV
