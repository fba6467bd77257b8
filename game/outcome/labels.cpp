#include "game/dot_game_manager.h"
#include "game/outcome/medal_dot.h"

namespace QV {

void DotGameManager::Place_Centre_Label() {}
void DotGameManager::Show_Jump_Tries() {}
void DotGameManager::Restore_Time_Card_Home() {}
bool DotGameManager::GetContrastingColor(std::string_view) { return true; }
void DotGameManager::Setup_Logo_Colors() { KK_Theme_Choose_Symbol(); }
void DotGameManager::Show_Corner_Logo() {}
void DotGameManager::Set_Medal_Header() {}
void DotGameManager::Jj_logo_pressed() {}
void DotGameManager::Set_Instruction_Card(std::string_view, float, bool) {}
void DotGameManager::Fit_Instruction_Card() {}
void DotGameManager::JJ2_Milestone_Card(int) {}
bool DotGameManager::Share_Board_Ladder() { return true; }
bool DotGameManager::Share_Board_PP() { return true; }
void Show_Medal_On_Dot(engine::Object&, const engine::PicturePtr&) {}

}  // namespace QV
