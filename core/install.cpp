#include "core/install.h"

#include <stdexcept>

#include "core/secure_prefs.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "telemetry/rules/journal_texts.h"

namespace QV {

namespace {
constexpr std::string_view kId = "sb_install_id", kDate = "install_date";
}

std::string QVInstall::Id() {
  return engine::Guard("QVInstall.Id", std::string(), [] {
    std::string id = ZSecurePrefs::GetString(kId);
    if (!id.empty()) return id;
    id = engine::Random::Guid();
    ZSecurePrefs::SetString(kId, id);
    if (ZSecurePrefs::GetString(kId) != id) throw std::runtime_error("the install id could not be stored");
    ZSecurePrefs::Save();
    return id;
  });
}

int QVInstall::Day_Of_Life() {
  return engine::Guard("QVInstall.Day_Of_Life", 0, [] {
    return Policy::JourneyMap::DayOfLife(ZSecurePrefs::GetString(kDate), engine::Clock::Local());
  });
}

}  // namespace QV
