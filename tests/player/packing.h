#pragma once
#include <cstdint>
#include <optional>
#include <vector>

namespace player {

// One ring as a player sees it who thinks ahead. Angles in degrees; those of bodies turn with the ring.
struct Shot {
  std::uint64_t id = 0;
  double entry = 270;             // where it meets the ring, as seen on the screen
  double radius = 0, landed = 0;  // on its way, and once it sits there
};
using Volley = std::vector<Shot>;  // the dots of one tap land together
struct Body {
  double at = 0, radius = 0;
};
struct Span {
  double from = 0, to = 0;
};

struct Room {
  double ring = 2;     // radius
  double stretch = 1;  // of the distance to dots that have just passed: a moment ago they were nearer
  int sense = 0;       // the ring turns with rising (1) or falling angles; 0: it may turn either way
  double enough = 0;   // spare degrees that are worth no longer wait
  std::vector<Body> bodies{};
  std::vector<Volley> volleys{};  // in the order in which they are fired
  std::optional<Span> reach{};    // turns of the ring that ever come by; none: all
};

// Where a volley should land: how far the ring has turned by then, and between which turns the others still find room.
struct Place {
  double turn = 0;
  Span band;
};
struct Plan {
  double spare = 0;           // degrees by which every shot may miss its place
  std::vector<Place> places;  // one for each volley; fewer when there is no room for all
};

Plan FindRoom(const Room& room);
double TouchDegrees(double radii, double ring);  // between two dots that touch

}  // namespace player
