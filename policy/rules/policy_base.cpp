/*
 * Moves configuration records between JSON text and their fields, and checks them. A record lists
 * its fields once, in Fields, and the visitor handed to it decides what the walk does: Reader
 * fills the fields from a parsed object, Writer builds an object from them, and Validate sends a
 * Clamper through. A refusal while reading is thrown as Refused and caught in JsonRecord::Read,
 * which returns its error text. Reading ignores the bounds, so a record that was read still needs
 * Validate.
 */
#include "policy/rules/policy_base.h"

#include <charconv>
#include <limits>
#include <nlohmann/json.hpp>

#include "base/numbers.h"
#include "policy/rules/field.h"
#include "policy/rules/retention_policies.h"

namespace QV::Policy {
namespace {

using Document = nlohmann::ordered_json;

constexpr std::size_t kLongestPayload = 256 * 1024;
constexpr int kDeepestPayload = 8;

// Thrown and caught in this file only.
struct Refused {
  const char* error;
};

void Expect(bool right, const char* error = "type_error") {
  if (!right) throw Refused{error};
}

Document Parse(std::string_view text) {
  Expect(text.size() <= kLongestPayload, "too_long");
  // The parser calls this as it goes, so nesting that is too deep stops it before the whole tree
  // is built. Refused isn't derived from the library's exception, so it passes the catch below and
  // keeps its own error text.
  const auto shallow = [](int depth, Document::parse_event_t, Document&) {
    Expect(depth <= kDeepestPayload, "too_deep");
    return true;
  };
  try {
    return Document::parse(text, shallow);
  } catch (const Document::exception&) {
    throw Refused{"parse_error"};
  }
}

// The shortest number that reads back as the same float: 0.1, not 0.10000000149.
double ShortDouble(float value) {
  char text[32];
  const auto end = std::to_chars(text, text + sizeof text, value).ptr;
  double number = 0;
  std::from_chars(text, end, number);
  return number;
}

class Reader final : public FieldVisitor {
 public:
  // Keeps only a reference, so the document has to outlive the reader.
  explicit Reader(const Document& object) : object_(object) { Expect(object.is_object()); }

  void Field(std::string_view key, bool& value) override { Read(key, value); }
  void Field(std::string_view key, int& value, int, int) override { Read(key, value); }
  void Field(std::string_view key, float& value, float, float) override { Read(key, value); }
  void Field(std::string_view key, std::string& value) override { Read(key, value); }
  void Field(std::string_view key, std::vector<int>& value) override { Read(key, value); }
  void Field(std::string_view key, std::vector<PromoEntry>& value) override { Read(key, value); }
  void Field(std::string_view key, JsonRecord& value) override { Read(key, value); }

 private:
  template <class Value>
  void Read(std::string_view key, Value& value) {
    // A missing key leaves the field as it was, which is how defaults survive a partial payload.
    if (const auto found = object_.find(key); found != object_.end()) Take(*found, value);
  }

  static void Take(const Document& json, bool& value) {
    Expect(json.is_boolean());
    value = json.get<bool>();
  }
  static void Take(const Document& json, int& value) {
    Expect(json.is_number_integer());
    // A double holds every int exactly and takes 64-bit numbers without wrapping, so 3000000000 is
    // seen as too large instead of turning negative. A literal 3.0 has already failed the check
    // above.
    const double number = json.get<double>();
    Expect(number >= INT_MIN && number <= INT_MAX, "out_of_range");
    value = static_cast<int>(number);
  }
  static void Take(const Document& json, float& value) {
    Expect(json.is_number());
    const double number = json.get<double>();
    // 1e39 is a valid double but beyond float, and converting it would be undefined.
    Expect(std::abs(number) <= std::numeric_limits<float>::max(), "out_of_range");
    value = static_cast<float>(number);
  }
  static void Take(const Document& json, std::string& value) {
    Expect(json.is_string() || json.is_null());
    value = json.is_null() ? "" : json.get<std::string>();
  }
  static void Take(const Document& json, PromoEntry& value) {
    if (json.is_null()) return;
    Reader reader(json);
    value.Fields(reader);
  }
  static void Take(const Document& json, JsonRecord& value) {
    if (json.is_null()) return;
    Reader reader(json);
    value.Fields(reader);
  }
  template <class Item>
  static void Take(const Document& json, std::vector<Item>& values) {
    Expect(json.is_array() || json.is_null());
    // The payload's list replaces the old one, defaults included. Null gives an empty list,
    // because iterating over null visits nothing.
    values.clear();
    for (const Document& item : json) Take(item, values.emplace_back());
  }

  const Document& object_;
};

class Writer final : public FieldVisitor {
 public:
  Document object = Document::object();

  void Field(std::string_view key, bool& value) override { object[std::string(key)] = value; }
  void Field(std::string_view key, int& value, int, int) override { object[std::string(key)] = value; }
  void Field(std::string_view key, float& value, float, float) override {
    object[std::string(key)] = ShortDouble(value);
  }
  void Field(std::string_view key, std::string& value) override { object[std::string(key)] = value; }
  void Field(std::string_view key, std::vector<int>& value) override { object[std::string(key)] = value; }
  void Field(std::string_view key, std::vector<PromoEntry>& value) override {
    // The reference stays good while the list fills, since each entry is written by its own Writer
    // and no key is added to this object meanwhile.
    Document& list = object[std::string(key)] = Document::array();
    for (PromoEntry& entry : value) list.push_back(Written(entry));
  }
  void Field(std::string_view key, JsonRecord& value) override { object[std::string(key)] = Written(value); }

  template <class Record>
  static Document Written(Record& record) {
    Writer writer;
    record.Fields(writer);
    // A member isn't moved on return by itself; without the move the whole tree would be copied.
    return std::move(writer.object);
  }
};

template <class Number>
Number ClampWithNote(PolicyValidation& validation, std::string_view key, std::string_view field, Number value,
                     Number min, Number max) {
  const Number bound = value < min ? min : value > max ? max : value;
  // With bounds 1 to 50 a value of 0 becomes 1 and the note ends in "0->1"; a value within its
  // bounds leaves no note.
  if (bound != value) validation.Note("clamp ", key, ".", field, " ", Text(value), "->", Text(bound));
  return bound;
}

}  // namespace

int PolicyValidation::Clamp(std::string_view key, std::string_view field, int value, int min, int max) {
  return ClampWithNote(*this, key, field, value, min, max);
}

float PolicyValidation::Clamp(std::string_view key, std::string_view field, float value, float min, float max) {
  return ClampWithNote(*this, key, field, value, min, max);
}

void PolicyValidation::Reject(std::string_view key, std::string_view field, std::optional<std::string_view> value) {
  // A later rejection replaces this reason, while the notes keep them all.
  reject_reason_ = std::string(key) + "." + std::string(field) + "=" + std::string(value.value_or("null"));
  Note("reject ", *reject_reason_);
}

std::string_view Name(ApplyOutcome outcome) {
  // Indexed by the enum's value, so the order here has to follow ApplyOutcome.
  constexpr std::string_view names[] = {"Committed", "IgnoredEmpty", "RejectedMalformed", "RejectedSchema",
                                        "RejectedInvalid"};
  return names[static_cast<int>(outcome)];
}

bool IsJsonObject(std::string_view text) {
  // With exceptions off, bad text gives a discarded value, which is not an object.
  const Document json = Document::parse(text, nullptr, false);
  return json.is_object() && !json.empty();
}

std::optional<std::string> JsonRecord::Read(std::string_view json) {
  try {
    const Document object = Parse(json);
    Reader reader(object);
    Fields(reader);
    return std::nullopt;
  } catch (const Refused& refused) {
    return refused.error;
  }
}

std::string JsonRecord::Json() const {
  return Writer::Written(const_cast<JsonRecord&>(*this)).dump();  // writing changes nothing
}

void PolicyBase::Fields(FieldVisitor& v) {
  FIELD(schema_version);
  FIELD(policy_id);
  FIELD(enabled);
}

void PolicyBase::Validate(PolicyValidation& validation) {
  Clamper clamper(validation, Key());
  // The clamps run first, so Repair can compare fields that are already within their bounds.
  Fields(clamper);
  Repair(validation);
}

}  // namespace QV::Policy
