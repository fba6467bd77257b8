#pragma once
#include <string>
#include <string_view>
#include <vector>

// What the profile sync stores and sends. The backend knows every name here.
namespace QV::Policy {

struct EventRow {
  std::string event_id;  // the backend keeps one event for each, however often it arrives
  std::string name;
  int level = 0, day_of_life = 0, fail_count = 0, value = 0;
  std::string client_ts;  // UTC, "2026-03-06T09:00:00.0000000Z"
  int seq = 0;            // of this install, from 1
};

// Events that wait for the backend, oldest first.
struct QueueWrapper {
  static constexpr std::size_t MaxQueued = 200;

  std::vector<EventRow> items;

  static QueueWrapper Read(std::string_view stored);  // empty for what is no queue
  std::string Json() const;
  void Add(EventRow event);  // into a full queue: the oldest leaves it
  void Remove(const std::vector<EventRow>& sent);
};

struct ProfileRow {
#define TEXT(name) std::string name;
#define NUMBER(name, initial) int name = initial;
#define YES_NO(name) bool name = false;
#include "telemetry/rules/profile_fields.inc"
#undef TEXT
#undef NUMBER
#undef YES_NO
};

// The body of a request.
std::string BatchJson(std::string_view install_id, const ProfileRow& profile, const std::vector<EventRow>& events);

// What the backend answers: {"ok":true,"failed":0}.
struct IngestReply {
  struct Verdict {
    bool Drain = false;          // the events are stored there
    bool ProfileLanded = false;  // the profile is
    int Failed = -1;             // events it could not store; -1: it took nothing
  };
  static Verdict Read(bool http_success, std::string_view body);
  static bool TryReadBool(std::string_view body, std::string_view key, bool& value);
  static bool TryReadInt(std::string_view body, std::string_view key, int& value);
};

}  // namespace QV::Policy
