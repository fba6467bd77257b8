#pragma once
#include <unistd.h>

#include <filesystem>
#include <string>

namespace QV {

// A folder for the files of one test, in memory where the machine has such a place: each save waits for the disk, and
// the tests save thousands of times.
class Scratch {
 public:
  explicit Scratch(const std::string& name) : folder_(Place() / ("jj2-" + name + "-" + std::to_string(getpid()))) {
    Clear();
  }
  ~Scratch() { std::filesystem::remove_all(folder_); }
  std::string File(const std::string& name) const { return folder_ / name; }
  void Clear() const {
    std::filesystem::remove_all(folder_);
    std::filesystem::create_directories(folder_);
  }

 private:
  static std::filesystem::path Place() {
    const std::filesystem::path memory = "/dev/shm";
    return std::filesystem::is_directory(memory) ? memory : std::filesystem::temp_directory_path();
  }
  const std::filesystem::path folder_;
};

}  // namespace QV
