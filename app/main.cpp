#include "app/program.h"

int main() {
#ifdef JJ2_DEVELOPMENT_BUILD
  return QV::Run_Program(true);
#else
  return QV::Run_Program(false);
#endif
}
