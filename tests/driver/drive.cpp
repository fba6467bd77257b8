// Reads commands, one a line, and answers each with one line.
#include <iostream>

#include "tests/driver/driver.h"

int main() {
  QV::Driver driver;
  for (std::string line; std::getline(std::cin, line);)
    if (!line.empty() && line[0] != '#') std::cout << driver.Do(line) << std::endl;
}
