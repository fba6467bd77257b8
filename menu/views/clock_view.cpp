#include "menu/views/clock_view.h"

#include "engine/time.h"

namespace QV {

void QV_Clock_View::OnEnable() {
  CancelTimer("Set_Clock_Label");
  Set_Clock_Label();
  Repeat("Set_Clock_Label", 1, [this] { Set_Clock_Label(); });
}

void QV_Clock_View::Set_Clock_Label() {
  if (label_1) label_1->set_text(Policy::FormatDate(engine::Clock::Local(), "h:mm tt"));
}

}  // namespace QV
