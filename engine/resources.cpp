#include <filesystem>
#include <fstream>
#include <iterator>

#include "engine/store.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

// Beside the program, in the source tree it was built in, or where it is installed.
fs::path FindAssets() {
  std::error_code failed;
  const fs::path program = fs::read_symlink("/proc/self/exe", failed).parent_path();
  for (const char* place : {"assets", "../assets", "../../assets", "../share/jj2/assets"})
    if (fs::is_directory(program / place / "shaders", failed)) return program / place;
  return fs::is_directory("assets/shaders", failed) ? fs::path("assets") : fs::path();
}

}  // namespace

std::optional<std::string> ReadResource(std::string_view path) {
  static const fs::path assets = FindAssets();
  if (assets.empty() || path.empty() || path.front() == '/' || path.find('\\') != path.npos ||
      path.find("..") != path.npos || path.find('\0') != path.npos)
    return {};
  std::error_code failed;
  const fs::path file = assets / path;
  if (!fs::is_regular_file(file, failed)) return {};
  std::ifstream in(file, std::ios::binary);
  if (!in) return {};
  return std::string(std::istreambuf_iterator<char>(in), {});
}

}  // namespace engine
