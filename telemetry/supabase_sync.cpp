#include "telemetry/supabase_sync.h"

#include <stdexcept>

#include "core/secure_prefs.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "telemetry/rules/journal_texts.h"

namespace QV {

std::string QVSupabaseSync::Install_Id() {
  return engine::Guard("QVSupabaseSync.Install_Id", std::string(), [] {
    std::string id = ZSecurePrefs::GetString(InstallIdKey);
    if (!id.empty()) return id;
    id = engine::Random::Guid();
    ZSecurePrefs::SetString(InstallIdKey, id);
    if (ZSecurePrefs::GetString(InstallIdKey) != id) throw std::runtime_error("the install id could not be stored");
    ZSecurePrefs::Save();
    return id;
  });
}

int QVSupabaseSync::Day_Of_Life(State) {
  return engine::Guard("QVSupabaseSync.Day_Of_Life", 0, [] {
    return Policy::JourneyMap::DayOfLife(ZSecurePrefs::GetString("install_date"), engine::Clock::Local());
  });
}

// There is no client to queue for yet, whatever is configured.
void QVSupabaseSync::Ensure(State) {}
void QVSupabaseSync::Record(State, std::string_view, int) {}
bool QVSupabaseSync::Record_Durable(State, std::string_view, int) { return false; }

}  // namespace QV
