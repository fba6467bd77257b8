/*
 * Switches a pill between its lit and unlit looks, and keeps the theme controller's lists of
 * exempt parts in step.
 */
#include "menu/menu_toggle.h"

#include <algorithm>

#include "core/preferences.h"
#include "core/theming.h"

namespace QV {
namespace {

// What is lit keeps its colours when the mode changes.
template <class T>
void Exempt(std::vector<Ref<T>>& exempt, const Ref<T>& part, bool lit) {
  // Erasing first keeps a part in the list at most once, however often Set(true) is called, and
  // Set(false) takes it out.
  std::erase(exempt, part);
  if (lit) exempt.push_back(part);
}

}  // namespace

void MenuToggle::Set(bool lit) {
  Check_QVP();
  lit_ = lit;
  const engine::Colour ink = Theme::Ink(qvP->dark_mode);
  image->colour = lit ? Theme::kActivated : ink;
  image->outline = lit ? 0 : Theme::kOutline;
  icon->colour = label->colour = lit ? Theme::kOnColour : ink;
  Exempt(look->exempt_images, image.ref(), lit);
  Exempt(look->exempt_images, icon.ref(), lit);
  Exempt(look->exempt_texts, label.ref(), lit);
}

void MenuToggle::Set(bool lit, std::string_view words) {
  label->set_text(words);
  Set(lit);
}

}  // namespace QV
