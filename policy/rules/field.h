#pragma once
#include "policy/rules/policy_base.h"

// For the sources of records only.

// One row of a record's field list: FIELD(name, min, max).
#define FIELD(name, ...) v.Field(#name, name __VA_OPT__(, ) __VA_ARGS__)

namespace QV::Policy {

class Clamper final : public FieldVisitor {
 public:
  Clamper(PolicyValidation& validation, std::string_view key, std::string prefix = "")
      : validation_(validation), key_(key), prefix_(std::move(prefix)) {}

  void Field(std::string_view key, int& value, int min, int max) override { Clamp(key, value, min, max); }
  void Field(std::string_view key, float& value, float min, float max) override { Clamp(key, value, min, max); }
  void Field(std::string_view, bool&) override {}
  void Field(std::string_view, std::string&) override {}
  void Field(std::string_view, std::vector<int>&) override {}
  void Field(std::string_view, std::vector<PromoEntry>&) override {}
  void Field(std::string_view, JsonRecord&) override {}

 private:
  template <class Number>
  void Clamp(std::string_view key, Number& value, Number min, Number max) {
    value = validation_.Clamp(key_, prefix_ + std::string(key), value, min, max);
  }

  PolicyValidation& validation_;
  std::string_view key_;
  std::string prefix_;
};

}  // namespace QV::Policy
