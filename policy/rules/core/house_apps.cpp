/*
 * Stores the shipped app list and the two developer pages as constant texts. The list is one
 * string: the compiler joins the adjacent literals, so the semicolon inside a literal is what
 * parts one app from the next, and the last has none. An app without an Android link still ends in
 * a bar, which keeps its five fields in place. The header has to be included, because these
 * qualified definitions need its extern declarations, which also let other files see the const
 * pointers.
 */
#include "policy/rules/core/house_apps.h"

namespace QV::Policy {

// Placeholders until the apps have their pages: id|name|tagline|iOS link|Android link;… Icons: assets/HouseApps/.
const char* const Shipped::house_apps =
    "bo|bo|Bounce between two lights|https://apps.example/ios/bo|https://apps.example/android/bo;"
    "lo|lo|Low notes, long breaths|https://apps.example/ios/lo|;"
    "ke|ke|Keep the line, lose the time|https://apps.example/ios/ke|https://apps.example/android/ke;"
    "jj|jj|One ring, one tap|https://apps.example/ios/jj|https://apps.example/android/jj;"
    "jj2|jj 2|Ten ways to miss by a hair|https://apps.example/ios/jj2|https://apps.example/android/jj2;"
    "ny|ny|Now you, then the echo|https://apps.example/ios/ny|;"
    "ri|ri|Rise with the tide|https://apps.example/ios/ri|https://apps.example/android/ri;"
    "ve|ve|Left, right, and out|https://apps.example/ios/ve|;"
    "zo|zo|Stack it softly|https://apps.example/ios/zo|https://apps.example/android/zo;"
    "pa|pa|Two words, one way home|https://apps.example/ios/pa|https://apps.example/android/pa;"
    "du|du|Two thumbs, one line|https://apps.example/ios/du|https://apps.example/android/du;"
    "em|em|Empty the board|https://apps.example/ios/em|;"
    "fy|fy|Fold the paper fly|https://apps.example/ios/fy|;"
    "gi|gi|Give every bird a branch|https://apps.example/ios/gi|https://apps.example/android/gi;"
    "ha|ha|Half a word is enough|https://apps.example/ios/ha|;"
    "iv|iv|Climb the ivy by night|https://apps.example/ios/iv|https://apps.example/android/iv;"
    "ko|ko|Knock the last one out|https://apps.example/ios/ko|;"
    "lu|lu|Moons in a row|https://apps.example/ios/lu|https://apps.example/android/lu;"
    "mi|mi|Mind the gap|https://apps.example/ios/mi|https://apps.example/android/mi;"
    "ne|ne|Nets, knots and fish|https://apps.example/ios/ne|;"
    "ox|ox|Pull together|https://apps.example/ios/ox|https://apps.example/android/ox;"
    "su|su|Sums with a twist|https://apps.example/ios/su|";
// The pointers are constants fixed before any code runs, so a HouseAppsCore built during static
// initialisation elsewhere can already copy from them.
const char* const Shipped::ios_developer_page = "https://apps.example/ios";
const char* const Shipped::android_developer_page = "https://apps.example/android";

}  // namespace QV::Policy
