#include "platform/stand_ins.h"

#include <algorithm>
#include <stdexcept>
#include <thread>

#include "engine/app.h"
#include "engine/time.h"

namespace platform {

namespace {

void PostAfter(int frames, std::function<void()> fn) {
  engine::App::Post([frames, fn = std::move(fn)] { frames > 1 ? PostAfter(frames - 1, fn) : fn(); });
}

}  // namespace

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
  manner.Answer([then = std::move(then), status = services] { then(status); });
}

void RemoteConfigStandIn::SetDefaults(std::vector<std::pair<std::string, std::string>> defaults) {
  defaults_ = {defaults.begin(), defaults.end()};
}

void RemoteConfigStandIn::Fetch(double max_age_seconds, std::function<void(bool completed)> then) {
  const QV::Policy::DateTime now = engine::Clock::Utc();
  const bool fresh = last_.fetched_utc.ticks > 0 && now.SecondsSince(last_.fetched_utc) < max_age_seconds;
  if (!fresh && manner.succeeds) {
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
  Manner{.frames = manner.frames}.Answer(then);
}

std::string RemoteConfigStandIn::Text(const std::string& key) const {
  for (const auto* values : {&active_, &defaults_})
    if (const auto value = values->find(key); value != values->end()) return value->second;
  return "";
}

// --- analytics

void AnalyticsStandIn::Check() const {
  if (fails) throw std::runtime_error("analytics failed");
}

void AnalyticsStandIn::Collect(bool on) {
  Check();
  collecting = on;
}

void AnalyticsStandIn::Log(const std::string& event, const std::vector<Parameter>& parameters) {
  Check();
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

CrashReportsStandIn::Received CrashReportsStandIn::received() const {
  const std::lock_guard hold(lock_);
  return received_;
}

// --- push

void PushStandIn::RequestPermission(std::function<void(const PushPermission&)> then) {
  ++requests;
  const PushPermission answer{manner.succeeds, manner.succeeds ? "RanToCompletion" : "Faulted", ""};
  manner.Answer([then = std::move(then), answer] { then(answer); });
}

void PushStandIn::GetToken(std::function<void(const std::string& token)> then) {
  manner.Answer([then = std::move(then), token = token] { then(token); });
}

void PushStandIn::Deliver(const std::string& new_token) const {
  if (on_token_) manner.Answer([fn = on_token_, new_token] { fn(new_token); });
}

void PushStandIn::Deliver(const PushMessage& message) const {
  if (on_message_) manner.Answer([fn = on_message_, message] { fn(message); });
}

// --- the phone

std::optional<std::string> DeviceStandIn::OldPreference(const std::string& key) {
  const auto found = old_preferences.find(key);
  return found == old_preferences.end() ? std::nullopt : std::optional(found->second);
}

// --- the services

Services::Services() { Renew(); }

Services::~Services() = default;

void Services::Renew() {
  remote_config = std::make_unique<RemoteConfigStandIn>();
  analytics = std::make_unique<AnalyticsStandIn>();
  crash_reports = std::make_unique<CrashReportsStandIn>();
  push = std::make_unique<PushStandIn>();
  notifications = std::make_unique<NotificationsStandIn>();
  device = std::make_unique<DeviceStandIn>();
}

Services& Services::Get() {
  static Services services;
  return services;
}

StandIns StandIns::Get() {
  Services& services = Services::Get();
  return {
      static_cast<RemoteConfigStandIn&>(*services.remote_config),  static_cast<AnalyticsStandIn&>(*services.analytics),
      static_cast<CrashReportsStandIn&>(*services.crash_reports),  static_cast<PushStandIn&>(*services.push),
      static_cast<NotificationsStandIn&>(*services.notifications), static_cast<DeviceStandIn&>(*services.device)};
}

}  // namespace platform
