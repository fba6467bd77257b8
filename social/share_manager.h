#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "core/component.h"
#include "core/launch.h"
#include "engine/draw.h"
#include "engine/routine.h"
#include "platform/share_sheet.h"
#include "progress/rules/share_cards.h"
#include "progress/rules/share_texts.h"

namespace QV {

class QVSharePopManager;

// Everything the player sends to others: a text with a link, and perhaps a picture. Each way to share ignores a second
// tap within two seconds.
class QVShareManager final : public QVComponent {
 public:
  using Moment = Policy::ShareCards::Moment;
  using MaybeText = std::optional<std::string>;

  std::string app_store_provider_id;  // of links to our other apps on iOS

  // --- words (share_words.cpp)
  // A claimed medal was just won; its text is only a preview when nothing is logged.
  std::string Compose_Share_Text(bool medal_moment, bool log_claim = true, int claimed_medal_level = 0);
  std::string Compose_Moment_Preview(const MaybeText& opener);
  std::string Share_Url_For_Current_Level();
  std::string Share_Subject_For_Current_Level();

  // --- text alone (share_manager.cpp)
  void Share_App();
  void Share_Via_Chip(std::string_view chip);  // "whatsapp" or "messages"
  void Copy_Share_To_Clipboard();

  // --- cards and screenshots (share_pictures.cpp); false: no card could be made
  bool Share_Card(const Moment& moment, std::string_view from, bool consumes_fresh = true);
  void Share_Moment_Card(const Moment& moment, std::string_view from, const MaybeText& opener);
  bool Share_Latest_Card(std::string_view from);
  void Share_Card_After(const Moment& moment, float delay, std::string_view from,
                        std::function<void()> fallback);  // runs when no card can be made
  int Latest_Card_Claim_Level();                          // of the medal that the latest card claims, 0 for none
  void Share_Medal(float settle_delay);
  void Screenshot_Success_Share();
  void TakeScreenshot();
  void Release_Capture();
  void Preview_Gone() { sharing_screenshot = false; }

  // --- a share tapped on the pass screen, which the menu carries out; it holds back the banner meanwhile
  static inline PerLaunch<int> Pass_Share_Offered_Level;
  static void Request_Pass_Share(int level);
  static bool Take_Pass_Share_Request(int level);  // true once, for that level
  static void End_Pass_Share_Banner_Hold();

  // --- the share log (share_log.cpp): a console line for each step
  void Log_Share_Event(std::string_view stage, std::string_view detail);
  void Log_Share_Config(std::string_view path, const platform::Share& share);
  void Prefetch_Link_Preview();

 protected:
  void OnEnable() override;

 private:
  struct Opening {
    std::string branch, text;
  };
  Opening Find_Opening(bool medal_moment, int medal);
  std::string Add_Claim(const std::string& opener, int medal, bool log_claim);
  int Tries_On_Level(int level);
  std::string Store_Url() const;
  std::string Text_With_Link(std::string_view path);
  std::string Standing_For_Log();

  bool Repeats(double& at, std::string_view stage, std::string_view from = "");  // a second tap
  void Open_Sheet(const platform::Share& share, std::string_view path);
  void Share_Result(platform::ShareResult result, const MaybeText& target, int seq);
  void Count_Share();
  void Grant_Reward(std::string_view provenance, bool tell);
  void Log_Day_Of_Share();
  void Log_Event(std::string_view name, std::string_view parameter);
  void Log_Event_Text(std::string_view name, std::string_view parameter, std::string_view value);

  static engine::Routine Card_After(QVShareManager& self, Moment moment, float delay, std::string from,
                                    std::function<void()> fallback);
  static engine::Routine RecordFrame(QVShareManager& self, float settle_delay);
  void PresentShareView();
  void Abort_Capture(bool superseded);
  bool Show_Sharing_View_To_User();
  float Sheet_Cover_Expected();
  void Remember_Sheet_Cover(float cover);

  static inline PerLaunch<float> measured_sheet_cover;  // of the screen, 0 while unknown
  int share_seq = 0;                                    // of the sheet opened last: only its answer may tidy up
  double text_share_at = -100, card_started_at = -100, card_after_requested_at = -100, capture_requested_at = -100;
  double share_trigger_at = -1;
  bool sharing_screenshot = false;  // a picture is under way or on show
  engine::PicturePtr target;        // that picture
  Ref<QVSharePopManager> preview;
  std::optional<Policy::SharePhrases::Pick> card_phrase;
  MaybeText completion_phrase_id, moment_opener;
  bool medal_moment_share = false;  // the picture claims a medal just won
  int medal_moment_level = 0;
  std::string last_compose_branch = "(none)", last_compose_claim = "(none)";
};

}  // namespace QV
