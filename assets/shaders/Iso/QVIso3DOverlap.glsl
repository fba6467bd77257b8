// The ball that marks a struck shot: lit like any other.
#include "Iso/QVIso3D.glsl"
