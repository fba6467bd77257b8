#pragma once
#include "ads/rules/skip_cluster.h"
#include "menu/menu_room.h"

namespace QV {

// Ways past the level that the player fails at: a skip in hand, or one earned with ads. They stand between the fail
// lines and the Play row.
class MenuSkips final : public MenuRoom {
 public:
  Part new_skip_menu{this, "new_skip_menu"}, skip_level_action{this, "skip_level_action"},
      watch_ad_skip{this, "watch_ad_skip"}, skip_level_badge{this, "skip_level_badge"},
      ads_left_badge{this, "ads_left_badge"};

  void Offer_Skips(bool allowed);
  void Rewarded_Loaded_On_Fail_Menu();
  void Watch_Ad_To_Skip();
  void Skip_Level_Action_Pressed();
  void Award_Skip_Level();  // asleep: no control is bound to it

 protected:
  void OnFrame() override;

 private:
  bool Rewarded_Skip_Available();
  bool Offered_To_Stuck_Player();
  void Layout_Skip_Cluster(Policy::SkipCluster::Pair pair);
  float Skip_Cluster_Centre_Y() const;

  bool offer_seen = false, stuck_offer = false;
};

}  // namespace QV
