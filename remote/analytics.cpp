/*
 * Hands the game's events, screen views and user properties to the platform's analytics service.
 * The event methods turn their arguments into typed parameters and pass them to Send, which drops
 * the event if Firebase is not ready and otherwise logs it inside a ClientStep, so that a failure
 * stays out of the game. Screens and properties make the same check themselves.
 * Clear_Legacy_User_Id makes none, so its caller has to know that the client is up.
 */
#include "platform/analytics.h"

#include "core/install.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "platform/services.h"
#include "remote/client_step.h"
#include "remote/experiment_arms.h"
#include "remote/firebase_manager.h"

namespace QV {

namespace {

using Parameter = platform::Analytics::Parameter;
using Parameters = std::vector<Parameter>;

// The value sent when the parameter's name says it all and only the fact that it happened counts.
constexpr double kOccurred = 1;
constexpr Stored<bool> kLegacyUserIdCleared{"legacy_user_id_cleared"};

platform::Analytics& Service() { return *platform::Services::Get().analytics; }

// The views are copied into strings, so a parameter does not depend on the caller's text staying
// alive.
Parameter TextOf(std::string_view name, std::string_view value) { return {std::string(name), std::string(value)}; }
Parameter NumberOf(std::string_view name, double value) { return {std::string(name), value}; }
// Kept apart from NumberOf so that a count is sent as a whole number and not as a double.
Parameter IntegerOf(std::string_view name, std::int64_t value) { return {std::string(name), value}; }

bool Ready(QVFirebaseManager& client) {
  // Check_QVP goes first; qvP is then tested for null before its firebase_ready is read.
  client.Check_QVP();
  return client.qvP && client.qvP->firebase_ready;
}

// An event that comes too early is dropped, not queued. The wrapper is the name under which a
// failed step is logged or reported, so each caller passes its own method's name. The step holds
// its arguments by reference, which works because ClientStep runs it before it returns.
void Send(QVFirebaseManager& client, std::string_view wrapper, Tell tell, std::string_view event,
          const Parameters& parameters) {
  if (Ready(client)) ClientStep(client.qvP, wrapper, tell, [&] { Service().Log(std::string(event), parameters); });
}

}  // namespace

void QVFirebaseManager::LogFirebaseAnalyticsEvent(std::string_view name, std::string_view parameter_name) {
  Send(*this, "LogFirebaseAnalyticsEvent", Tell::Both, name, {NumberOf(parameter_name, kOccurred)});
}

void QVFirebaseManager::LogFirebaseAnalyticsEventValue(std::string_view name, std::string_view parameter_name,
                                                       double value) {
  Send(*this, "LogFirebaseAnalyticsEventValue", Tell::Both, name, {NumberOf(parameter_name, value)});
}

void QVFirebaseManager::LogFirebaseAnalyticsEventParam(std::string_view name, std::string_view p_name,
                                                       std::string_view p_value) {
  Send(*this, "LogFirebaseAnalyticsEventParam", Tell::Reports, name, {TextOf(p_name, p_value)});
}

void QVFirebaseManager::LogFirebaseAnalyticsEventPair(std::string_view name, std::string_view p1_name,
                                                      std::string_view p1_value, std::string_view p2_name,
                                                      std::string_view p2_value) {
  Send(*this, "LogFirebaseAnalyticsEventPair", Tell::Reports, name,
       {TextOf(p1_name, p1_value), TextOf(p2_name, p2_value)});
}

// The type of the last argument picks the overload: a whole number goes out as an integer here, a
// text as text above. Both report failures under the same name.
void QVFirebaseManager::LogFirebaseAnalyticsEventPair(std::string_view name, std::string_view p1_name,
                                                      std::string_view p1_value, std::string_view p2_name,
                                                      std::int64_t p2_value) {
  Send(*this, "LogFirebaseAnalyticsEventPair", Tell::Reports, name,
       {TextOf(p1_name, p1_value), IntegerOf(p2_name, p2_value)});
}

void QVFirebaseManager::LogFirebaseAnalyticsEventFlagParam(std::string_view name, std::string_view flag_name,
                                                           std::string_view p_name, std::string_view p_value) {
  // The flag goes out as the number 1 beside the text parameter.
  Send(*this, "LogFirebaseAnalyticsEventFlagParam", Tell::Reports, name,
       {NumberOf(flag_name, kOccurred), TextOf(p_name, p_value)});
}

void QVFirebaseManager::LogFirebaseAnalyticsEventTriple(std::string_view name, TextParameter a, TextParameter b,
                                                        TextParameter c) {
  Send(*this, "LogFirebaseAnalyticsEventTriple", Tell::Reports, name,
       {TextOf(a.name, a.value), TextOf(b.name, b.value), TextOf(c.name, c.value)});
}

void QVFirebaseManager::LogFirebaseAnalyticsEventQuad(std::string_view name, TextParameter a, TextParameter b,
                                                      TextParameter c, IntegerParameter d) {
  // Three texts and one integer, where the four-text method below sends its last value as text.
  Send(*this, "LogFirebaseAnalyticsEventQuad", Tell::Reports, name,
       {TextOf(a.name, a.value), TextOf(b.name, b.value), TextOf(c.name, c.value), IntegerOf(d.name, d.value)});
}

void QVFirebaseManager::LogFirebaseAnalyticsEventFourText(std::string_view name, TextParameter a, TextParameter b,
                                                          TextParameter c, TextParameter d) {
  Send(*this, "LogFirebaseAnalyticsEventFourText", Tell::Reports, name,
       {TextOf(a.name, a.value), TextOf(b.name, b.value), TextOf(c.name, c.value), TextOf(d.name, d.value)});
}

void QVFirebaseManager::Log_Screen_View(std::string_view screen_name, std::string_view screen_class) {
  if (!Ready(*this)) return;
  ClientStep(qvP, "Log_Screen_View", Tell::Both,
             [&] { Service().LogScreen(std::string(screen_name), std::string(screen_class)); });
}

void QVFirebaseManager::LogDetailedAnalyticsEventBackgroundStates(std::string_view event_name, bool first_session) {
  // Send checks this too, but the parameters below read qvP while they are built, before Send is
  // entered. Without this line a null qvP would be dereferenced.
  if (!Ready(*this)) return;
  Send(*this, "LogDetailedAnalyticsEventBackgroundStates", Tell::Both, event_name,
       {IntegerOf("current_level", qvP->current_level), TextOf("first_session", first_session ? "true" : "false"),
        IntegerOf("fail_count", qvP->levels_failed)});
}

void QVFirebaseManager::Set_User_Property(std::string_view name, std::string_view value) {
  if (!Ready(*this)) return;
  // QVExperiments::Publish_User_Properties comes here once for each arm, so each property is a
  // step of its own and a failed one does not hold back the rest.
  ClientStep(qvP, "Set_User_Property", Tell::Both,
             [&] { Service().SetUserProperty(std::string(name), std::string(value)); });
}

// An earlier version of the game had set a user id.
void QVFirebaseManager::Clear_Legacy_User_Id() {
  ClientStep(qvP, "Clear_Legacy_User_Id", Tell::Reports, [] {
    if (kLegacyUserIdCleared.Get()) return;
    Service().SetUserId(std::nullopt);
    // Set only after the service has taken the empty id: if that call throws, the flag stays unset
    // and the next call tries again.
    kLegacyUserIdCleared.Set(true);
    ZSecurePrefs::Save();
    QVTestLog::Line("ANALYTICS", "legacy user id cleared");
  });
}

void QVFirebaseManager::Publish_Install_Properties() {
  if (!Ready(*this)) return;
  // The parts below share one step, so a failure in one skips those after it. An empty install id
  // is passed over without stopping the others.
  ClientStep(qvP, "Publish_Install_Properties", Tell::Reports, [this] {
    if (const std::string id = QVInstall::Id(); !id.empty()) Service().SetUserProperty("install_id", id);
    QVExperiments::Publish_User_Properties(qvP);
    Install_Properties_Due(*qvP);
  });
}

}  // namespace QV
