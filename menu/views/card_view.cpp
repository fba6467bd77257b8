#include "menu/views/card_view.h"

namespace QV {

void CardView::Close_View() {
  if (parent_view) parent_view->Destroy();
}

}  // namespace QV
