#include "base/date_stamps.h"

#include "base/numbers.h"

namespace QV::Policy {
namespace {

constexpr std::string_view kMoment = "dd_MM_yyyy HH_mm_ss", kLegacyMoment = "dd_MM_yyyy hh_mm_ss_tt";

// Morning and afternoon as phones set to other languages once wrote them; the English marks are read before these.
constexpr std::string_view kMarks[][2] = {{"a.m.", "p.m."},    {"a. m.", "p. m."}, {"a.\u00a0m.", "p.\u00a0m."},
                                          {"vorm.", "nachm."}, {"午前", "午後"},   {"上午", "下午"},
                                          {"오전", "오후"}};

std::optional<DateTime> ReadLocalMarks(std::string_view raw) {
  for (const auto& marks : kMarks)
    for (int half = 0; half < 2; ++half)
      if (raw.ends_with(marks[half]))
        return ParseDate(std::string(raw.substr(0, raw.size() - marks[half].size())) + (half ? "PM" : "AM"),
                         kLegacyMoment);
  return std::nullopt;
}

}  // namespace

std::string DateStamps::Format(DateTime moment) { return FormatDate(moment, kMoment); }
std::string DateStamps::Day(DateTime moment) { return FormatDate(moment, "dd_MM_yyyy"); }

DateStamps::Reading DateStamps::TryParse(std::string_view raw) {
  if (const auto moment = ParseDate(raw, kMoment)) return {StampForm::Canonical, *moment};
  if (const auto moment = ParseDate(raw, kLegacyMoment)) return {StampForm::LegacyInvariant, *moment};
  if (const auto moment = ReadLocalMarks(raw)) return {StampForm::LegacyCulture, *moment};
  return {};
}

bool DateStamps::NeedsRewrite(StampForm form) {
  return form == StampForm::LegacyInvariant || form == StampForm::LegacyCulture;
}

std::string DateStamps::InstallDateForWire(std::string_view raw) {
  const auto day = ParseDate(raw, "dd_MM_yyyy");
  return day ? FormatDate(*day, "yyyy-MM-dd") : "";
}

}  // namespace QV::Policy
