#include "platform/stand_ins.h"

#include <algorithm>
#include <stdexcept>
#include <thread>

#include "engine/app.h"
#include "engine/time.h"
#include "platform/ads_stand_in.h"

namespace platform {

namespace {

// Each hop posts the next, so 3 frames take three posts and fn runs in the third. 0 and 1 both
// take a single post.
void PostAfter(int frames, std::function<void()> fn) {
  engine::App::Post([frames, fn = std::move(fn)] { frames > 1 ? PostAfter(frames - 1, fn) : fn(); });
}

}  // namespace

// Every repeat is a chain of its own with its own copy of fn; times = 2 calls it twice. The other
// thread only does the posting, and joining it keeps the captured references valid and has all
// posts made before this returns.
void Manner::Answer(const std::function<void()>& fn) const {
  const auto hand_over = [&] {
    for (int i = 0; i < times; ++i) PostAfter(frames, fn);
  };
  if (other_thread)
    std::thread(hand_over).join();
  else
    hand_over();
}

// --- remote configuration

void RemoteConfigStandIn::CheckServices(std::function<void(const std::string& status)> then) {
  // The status is copied now: changing the field later does not alter an answer on its way.
  manner.Answer([then = std::move(then), status = services] { then(status); });
}

void RemoteConfigStandIn::SetDefaults(std::vector<std::pair<std::string, std::string>> defaults) {
  defaults_ = {defaults.begin(), defaults.end()};
}

void RemoteConfigStandIn::Fetch(double max_age_seconds, std::function<void(bool completed)> then) {
  const QV::Policy::DateTime now = engine::Clock::Utc();
  // Zero ticks mean never fetched. With a max age of 3600, a fetch 600 seconds ago is fresh: it
  // counts as completed even if the manner is to fail, and new remote values are not picked up.
  const bool fresh = last_.fetched_utc.ticks > 0 && now.SecondsSince(last_.fetched_utc) < max_age_seconds;
  if (!fresh && manner.succeeds) {
    // Only fetched, not yet in force: Text does not see these values before Activate. A failure
    // keeps the former values and time.
    fetched_ = remote;
    last_.fetched_utc = now;
  }
  const bool completed = fresh || manner.succeeds;
  last_.status = completed ? "Success" : "Failure";
  last_.reason = completed ? "" : failure;
  manner.Answer([then = std::move(then), completed] { then(completed); });
}

void RemoteConfigStandIn::Activate(std::function<void()> then) {
  active_ = fetched_;
  // Takes over nothing but the delay, so this answer comes exactly once, even where the manner
  // says never or twice.
  Manner{.frames = manner.frames}.Answer(then);
}

std::string RemoteConfigStandIn::Text(const std::string& key) const {
  // Presence decides, not content: an active value that is empty still hides the default.
  for (const auto* values : {&active_, &defaults_})
    if (const auto value = values->find(key); value != values->end()) return value->second;
  return "";
}

// --- analytics

void AnalyticsStandIn::Check() const {
  // Called before anything changes, so a call that throws leaves the records as they were.
  if (fails) throw std::runtime_error("analytics failed");
}

void AnalyticsStandIn::Collect(bool on) {
  Check();
  collecting = on;
}

void AnalyticsStandIn::Log(const std::string& event, const std::vector<Parameter>& parameters) {
  Check();
  // Events logged while collecting is off are dropped, not kept for later. Properties and the user
  // id are stored either way.
  if (collecting) events.push_back({event, parameters});
}

void AnalyticsStandIn::LogScreen(const std::string& name, const std::string& screen_class) {
  Log("screen_view", {{"screen_name", name}, {"screen_class", screen_class}});
}

void AnalyticsStandIn::SetUserProperty(const std::string& name, const std::string& value) {
  Check();
  properties[name] = value;
}

void AnalyticsStandIn::SetUserId(const std::optional<std::string>& id) {
  Check();
  user_id = id;
}

const AnalyticsStandIn::Event* AnalyticsStandIn::Find(std::string_view name) const {
  // Searches from the back to find the latest. The pointer leads into the vector, so it holds only
  // until events changes.
  const auto found = std::find_if(events.rbegin(), events.rend(), [&](const Event& e) { return e.name == name; });
  return found == events.rend() ? nullptr : &*found;
}

// --- crash reports

void CrashReportsStandIn::SetKey(const std::string& name, const std::string& value) {
  const std::lock_guard hold(lock_);
  received_.keys[name] = value;
}

void CrashReportsStandIn::Log(const std::string& line) {
  const std::lock_guard hold(lock_);
  received_.lines.push_back(line);
}

void CrashReportsStandIn::Record(const std::string& failure) {
  const std::lock_guard hold(lock_);
  received_.failures.push_back(failure);
}

void CrashReportsStandIn::SetUserId(const std::string& id) {
  const std::lock_guard hold(lock_);
  received_.user_id = id;
}

// Returns a copy made under the lock, so the reader can look through it while other threads go on
// reporting.
CrashReportsStandIn::Received CrashReportsStandIn::received() const {
  const std::lock_guard hold(lock_);
  return received_;
}

// --- push

void PushStandIn::RequestPermission(std::function<void(const PushPermission&)> then) {
  ++requests;
  // A refusal shows in granted and status; the error text stays empty in both cases.
  const PushPermission answer{manner.succeeds, manner.succeeds ? "RanToCompletion" : "Faulted", ""};
  manner.Answer([then = std::move(then), answer] { then(answer); });
}

void PushStandIn::GetToken(std::function<void(const std::string& token)> then) {
  manner.Answer([then = std::move(then), token = token] { then(token); });
}

void PushStandIn::Deliver(const std::string& new_token) const {
  // The handler is copied now, so one registered later does not get a message already on its way.
  // The token field is not touched: GetToken keeps answering with that.
  if (on_token_) manner.Answer([fn = on_token_, new_token] { fn(new_token); });
}

void PushStandIn::Deliver(const PushMessage& message) const {
  if (on_message_) manner.Answer([fn = on_message_, message] { fn(message); });
}

// --- notifications

void NotificationsStandIn::RequestPermission() {
  ++requests;
  // Permission changes only when the answer arrives, and succeeds is read at that moment, not when
  // asked. With times = 0 it never changes.
  manner.Answer([this] { permitted = manner.succeeds; });
}

bool NotificationsStandIn::Schedule(const Notification& notification) {
  // A refused notification leaves an earlier one with the same id in place.
  if (exists && takes) scheduled[notification.id] = notification;
  return exists && takes;
}

NotificationStatus NotificationsStandIn::StatusOf(int id) const {
  if (!exists) return NotificationStatus::Unavailable;
  const auto found = scheduled.find(id);
  if (found == scheduled.end()) return NotificationStatus::None;
  const bool due = found->second.fire_local <= engine::Clock::Local();
  // A one-off counts as delivered from its very minute and second on, yet stays in the map, where
  // Tap can still find it. A daily one always has a next time, so it stays scheduled.
  return due && !found->second.daily ? NotificationStatus::Delivered : NotificationStatus::Scheduled;
}

// Throws std::out_of_range for an id that is not scheduled. Opened keeps a copy, which a later
// Cancel does not affect.
void NotificationsStandIn::Tap(int id) { opened_ = scheduled.at(id); }

// --- games service

void GamesStandIn::SignIn(std::function<void(int status)> then) {
  manner.Answer([this, then = std::move(then)] {
    // Set before the callback, which can thus already read PlayerId. A failed attempt also ends an
    // earlier sign-in.
    signed_in_ = manner.succeeds;
    then(signed_in_ ? 0 : 1);
  });
}

void GamesStandIn::PostScore(std::int64_t score, const std::string& board, Done then) {
  if (manner.succeeds) {
    // Creates the board on its first score. The best score stays: posting 300 to a board that
    // holds 500 leaves 500. All this is in place before the answer comes.
    OwnScore& own = boards[board];
    if (own.rank < 0) own.rank = 1;
    own.score = std::max(own.score, score);
  }
  manner.Answer([then = std::move(then), success = manner.succeeds] { then(success); });
}

void GamesStandIn::ReadOwnScore(const std::string& board, std::function<void(const OwnScore&)> then) {
  OwnScore own{.note = manner.succeeds ? "no score" : "failed (no games service)"};
  if (const auto found = boards.find(board); manner.succeeds && found != boards.end()) {
    own = found->second;
    // Rank 1 with 500 points gives "display=1 raw=500". The note is written into the copy, not
    // into the board.
    own.note = "display=" + std::to_string(own.rank) + " raw=" + std::to_string(own.score);
  }
  manner.Answer([then = std::move(then), own] { then(own); });
}

void GamesStandIn::LoadScores(const std::string& board, std::function<void(const ScoreRows&)> then) {
  ScoreRows answer{.valid = manner.succeeds, .status = manner.succeeds ? "" : "NotAuthenticated", .rows = {}};
  // The player's own row is the only one. A board without a score is still a valid answer, with no
  // rows.
  if (const auto found = boards.find(board); manner.succeeds && found != boards.end())
    answer.rows.push_back({PlayerId(), static_cast<int>(found->second.rank)});
  manner.Answer([then = std::move(then), answer] { then(answer); });
}

void GamesStandIn::Unlock(const std::string& achievement, Done then) {
  if (manner.succeeds) unlocked.insert(achievement);
  manner.Answer([then = std::move(then), success = manner.succeeds] { then(success); });
}

void GamesStandIn::LoadAchievements(std::function<void(const std::vector<std::string>& unlocked)> then) {
  // A copy taken now, in the set's sorted order; what is unlocked before the answer arrives is not
  // in it.
  manner.Answer([then = std::move(then), all = std::vector(unlocked.begin(), unlocked.end())] { then(all); });
}

// --- rating, sharing, the store

void ReviewStandIn::Request(Done then) {
  manner.Answer([then = std::move(then), success = manner.succeeds] { then(success); });
}

void ReviewStandIn::Launch(Done then) {
  // Counts failed launches as well.
  ++launched;
  Request(std::move(then));
}

void ShareSheetStandIn::Open(const Share& share, Done then) {
  // Kept whatever the result. The target is passed on even with NotShared.
  shares.push_back(share);
  const ShareResult result = manner.succeeds ? ShareResult::Shared : ShareResult::NotShared;
  manner.Answer([then = std::move(then), result, target = target] { then(result, target); });
}

void InstallReferrerStandIn::Read(std::function<void(int code, const std::string& referrer)> then) {
  constexpr int kKnown = 0, kNotSupported = 2;
  const int code = manner.succeeds ? kKnown : kNotSupported;
  manner.Answer([then = std::move(then), code, text = manner.succeeds ? referrer : ""] { then(code, text); });
}

// --- the network

void HttpStandIn::Send(const HttpRequest& request, std::function<void(const HttpAnswer&)> then) {
  // Recorded even when no reply will come.
  requests.push_back(request);
  const HttpAnswer none{.status = 0, .body = "", .error = "no network"};
  // Success here means that a reply arrives, not that it is a good one: an answer with status 500
  // is handed over as it stands. It is chosen at sending, so a later change affects only later
  // requests.
  manner.Answer([then = std::move(then), given = manner.succeeds ? answer : none] { then(given); });
}

// --- the phone

std::optional<std::string> DeviceStandIn::OldPreference(const std::string& key) {
  // A missing key gives nullopt, which keeps it apart from a stored empty value.
  const auto found = old_preferences.find(key);
  return found == old_preferences.end() ? std::nullopt : std::optional(found->second);
}

// --- the services

Services::Services() { Renew(); }

// Defined here, where the service types are complete; the header only declares them, and
// unique_ptr cannot delete an incomplete type.
Services::~Services() = default;

// Destroys the former objects with their records, settings and handlers. References from
// StandIns::Get or to a single service are then dangling and must be fetched anew.
void Services::Renew() {
  remote_config = std::make_unique<RemoteConfigStandIn>();
  analytics = std::make_unique<AnalyticsStandIn>();
  crash_reports = std::make_unique<CrashReportsStandIn>();
  push = std::make_unique<PushStandIn>();
  notifications = std::make_unique<NotificationsStandIn>();
  ads = std::make_unique<AdsStandIn>();
  games = std::make_unique<GamesStandIn>();
  review = std::make_unique<ReviewStandIn>();
  share_sheet = std::make_unique<ShareSheetStandIn>();
  install_referrer = std::make_unique<InstallReferrerStandIn>();
  http = std::make_unique<HttpStandIn>();
  device = std::make_unique<DeviceStandIn>();
}

Services& Services::Get() {
  static Services services;
  return services;
}

StandIns StandIns::Get() {
  const Services& all = Services::Get();
  return {dynamic_cast<RemoteConfigStandIn&>(*all.remote_config),
          dynamic_cast<AnalyticsStandIn&>(*all.analytics),
          dynamic_cast<CrashReportsStandIn&>(*all.crash_reports),
          dynamic_cast<PushStandIn&>(*all.push),
          dynamic_cast<NotificationsStandIn&>(*all.notifications),
          dynamic_cast<AdsStandIn&>(*all.ads),
          dynamic_cast<GamesStandIn&>(*all.games),
          dynamic_cast<ReviewStandIn&>(*all.review),
          dynamic_cast<ShareSheetStandIn&>(*all.share_sheet),
          dynamic_cast<InstallReferrerStandIn&>(*all.install_referrer),
          dynamic_cast<HttpStandIn&>(*all.http),
          dynamic_cast<DeviceStandIn&>(*all.device)};
}

}  // namespace platform
