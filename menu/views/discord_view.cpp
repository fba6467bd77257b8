#include "menu/views/discord_view.h"

#include "core/build_settings.h"
#include "core/card.h"
#include "core/links.h"
#include "core/preferences.h"
#include "remote/firebase_manager.h"

namespace QV {

Ref<engine::Object> QVDiscordView::Make() {
  return Make_Card_View<QVDiscordView>("Discord_View", 18, [](QVDiscordView& view, Card& card) {
    view.Check_QVP();
    card.Title("Talk to Us");
    card.Words("Players of jj 2 share their levels,\ntheir tricks and their worst misses.");
    card.Blue("Join", "Join the Chat", [&view] { view.Discord_Pressed(); }).costs = true;
    card.Choice("Later", "Not now", [&view] { view.Close_View(); });
  });
}

void QVDiscordView::Discord_Pressed() {
  if (!Tap_Counts()) return;
  qvP->Menu_Tap();
  Open_Chat(qvP);
  Slide_Out();
}

void QVDiscordView::Open_Chat(const Ref<QVPreferences>& state) {
  const auto& client = state->qv_firebase_manager;
  Open_Link(client && !client->discord_link.empty() ? client->discord_link : Build::kChatInvitation);
  if (client) client->LogFirebaseAnalyticsEvent("discord_pressed", "discord_pressed");
}

}  // namespace QV
