/*
 * Translates between the sync's rows and JSON: the queue as it is stored, the request body, and
 * the backend's reply. The stored queue gets a real parse that drops damaged entries one by one,
 * while the reply is merely searched for the few keys that matter. Queue and request build their
 * events through the same code, so both carry the same names.
 */
#include "telemetry/rules/sync_wire.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <set>

#include "base/numbers.h"

namespace QV::Policy {
namespace {

using Document = nlohmann::ordered_json;

// A byte that is no text costs that character, never the batch.
std::string Written(const Document& json) { return json.dump(-1, ' ', false, Document::error_handler_t::replace); }

// QueueWrapper::Read looks up these same keys. Rename one here alone and events read back from
// storage are dropped as damaged.
Document Written(const std::vector<EventRow>& events) {
  Document list = Document::array();
  for (const EventRow& e : events)
    list.push_back({{"event_id", e.event_id},
                    {"name", e.name},
                    {"level", e.level},
                    {"day_of_life", e.day_of_life},
                    {"fail_count", e.fail_count},
                    {"value", e.value},
                    {"client_ts", e.client_ts},
                    {"seq", e.seq}});
  return list;
}

std::size_t AfterBlanks(std::string_view text, std::size_t at) {
  return std::min(text.find_first_not_of(" \t\r\n\v\f", at), text.size());
}

// What follows `"key":`, wherever it stands; nothing when the key has no value.
std::string_view ValueOf(std::string_view body, std::string_view key) {
  // The quotes keep "ok" from matching inside "token". A hit without a colon after it is a value,
  // not a key, and the search goes on. The result runs to the end of the body, so callers cut off
  // what they need.
  const std::string quoted = '"' + std::string(key) + '"';
  for (std::size_t at = body.find(quoted); at != body.npos; at = body.find(quoted, at + 1)) {
    const std::size_t colon = AfterBlanks(body, at + quoted.size());
    if (colon < body.size() && body[colon] == ':') return body.substr(AfterBlanks(body, colon + 1));
  }
  return {};
}

}  // namespace

QueueWrapper QueueWrapper::Read(std::string_view stored) {
  QueueWrapper queue;
  // With exceptions off, broken text parses to a discarded value, which is no object and so yields
  // the empty queue.
  const Document json = Document::parse(stored, nullptr, false);
  const auto items = json.is_object() ? json.find("items") : json.end();
  if (!json.is_object() || items == json.end() || !items->is_array()) return queue;
  const auto text = [](const Document& item, const char* key) { return item.at(key).get<std::string>(); };
  const auto number = [](const Document& item, const char* key) { return item.at(key).get<int>(); };
  for (const Document& item : *items) try {
      // The values are positional and must follow the field order of EventRow; two swapped numbers
      // would still compile. A missing key or wrong type throws before push_back, so no
      // half-filled event gets in.
      queue.items.push_back({text(item, "event_id"), text(item, "name"), number(item, "level"),
                             number(item, "day_of_life"), number(item, "fail_count"), number(item, "value"),
                             text(item, "client_ts"), number(item, "seq")});
    } catch (const Document::exception&) {  // no event: the others count
    }
  return queue;
}

std::string QueueWrapper::Json() const { return Written(Document{{"items", Written(items)}}); }

void QueueWrapper::Add(EventRow event) {
  // Leaves 199 so that the new event makes 200; a stored queue of 250 loses its oldest 51.
  if (items.size() >= MaxQueued) items.erase(items.begin(), items.end() - (MaxQueued - 1));
  items.push_back(std::move(event));
}

void QueueWrapper::Remove(const std::vector<EventRow>& sent) {
  std::set<std::string_view> ids{""};  // an event without one could never be told apart
  for (const EventRow& event : sent) ids.insert(event.event_id);
  std::erase_if(items, [&](const EventRow& event) { return ids.contains(event.event_id); });
}

std::string BatchJson(std::string_view install_id, const ProfileRow& profile, const std::vector<EventRow>& events) {
  Document row = Document::object();
// The field list that declares ProfileRow is expanded again here, so a field added there is sent
// under its own name without a change in this function.
#define TEXT(name) row[#name] = profile.name;
#define NUMBER(name, initial) row[#name] = profile.name;
#define YES_NO(name) row[#name] = profile.name;
#include "telemetry/rules/profile_fields.inc"
#undef TEXT
#undef NUMBER
#undef YES_NO
  return Written(Document{{"install_id", install_id}, {"profile", std::move(row)}, {"events", Written(events)}});
}

bool IngestReply::TryReadBool(std::string_view body, std::string_view key, bool& value) {
  const std::string_view text = ValueOf(body, key);
  value = text.starts_with("true");
  return value || text.starts_with("false");
}

bool IngestReply::TryReadInt(std::string_view body, std::string_view key, int& value) {
  const std::string_view text = ValueOf(body, key);
  // The search starts after a leading minus: "-3}" is cut to "-3" and "12,..." to "12".
  const std::size_t end = std::min(text.find_first_not_of("0123456789", text.starts_with('-')), text.size());
  const auto number = ParseInt(text.substr(0, end));
  value = number.value_or(0);
  return number.has_value();
}

IngestReply::Verdict IngestReply::Read(bool http_success, std::string_view body) {
  bool ok = false;
  if (!http_success || !TryReadBool(body, "ok", ok) || !ok) return {};
  int failed = 0;
  // A reply without "failed" leaves 0 and drains. With "failed":2 the profile has landed but the
  // whole batch stays; sending it again is harmless because the backend keeps one event per id.
  TryReadInt(body, "failed", failed);
  return {.Drain = failed == 0, .ProfileLanded = true, .Failed = failed};
}

}  // namespace QV::Policy
