/*
 * Turns a number into one of ten views by pairing five portrait screens with 3D or flat boards,
 * then hands a view's size and style to the engine and the preferences.
 */
#include "tests/player/views.h"

#include <iterator>

#include "core/secure_prefs.h"
#include "engine/interface.h"

namespace player {
namespace {

const View kScreens[] = {{"tall phone", 1284, 2778},
                         {"narrow phone", 1080, 2520},
                         {"16:9", 1080, 1920},
                         {"8:5", 1200, 1920},
                         {"tablet", 1668, 2224}};

}  // namespace

View View::Of(int number) {
  View view = kScreens[number % std::size(kScreens)];
  // Numbers 0 to 4 are 3D, 5 to 9 flat: 7 is the flat 16:9 screen.
  view.solid = number < kCount / 2;
  view.name += view.solid ? ", 3D" : ", flat";
  return view;
}

void View::Set() const {
  engine::Screen::Set(width, height);
  QV::ZSecurePrefs::SetInt("view_3d", solid);
}

}  // namespace player
