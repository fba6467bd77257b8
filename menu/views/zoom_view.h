#pragma once
#include "core/card_view.h"
#include "engine/interface.h"
#include "engine/text.h"

namespace QV {

// The size of the board, in six steps that are stored at once.
class QVZoomView final : public CardView {
 public:
  static Ref<engine::Object> Make();
  SceneRef<engine::Text> title{this, "title"}, save_title{this, "save_title"}, zoom_label{this, "zoom_label"};
  SceneRef<engine::Object> dot_preview{this, "dot_preview"}, minus_button{this, "minus_button"},
      plus_button{this, "plus_button"};
  SceneRef<engine::Button> reset_view{this, "reset_view"};

  void Change_Zoom(int by);
  void Close_View() override;

 private:
  void Set_Zoom_Level();
};

}  // namespace QV
