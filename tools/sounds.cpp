// sounds [FOLDER]: writes every sound of the game as a WAV file, to judge it by ear and with sox.
#include "core/sounds.h"

#include <chrono>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <fstream>
#include <string>

namespace {

// Writes 16-bit mono PCM. Each field is as wide as the type given to put, so the casts are part of
// the format; the bytes go out in the machine's order, which must be little-endian for WAV.
void Save(const std::string& path, const engine::Clip& clip) {
  std::ofstream file(path, std::ios::binary);
  const auto put = [&](auto value) { file.write(reinterpret_cast<const char*>(&value), sizeof value); };
  const auto bytes = static_cast<std::uint32_t>(clip.samples().size() * 2),
             rate = static_cast<std::uint32_t>(clip.rate());
  // 36 counts the header bytes after this size field: 88200 bytes of samples give 88236.
  file << "RIFF", put(bytes + 36), file << "WAVEfmt ", put(std::uint32_t{16});
  put(std::uint16_t{1}), put(std::uint16_t{1}), put(rate), put(rate * 2), put(std::uint16_t{2}), put(std::uint16_t{16});
  file << "data", put(bytes);
  // Samples must lie within -1 to 1 to fit: 0.5 becomes 16384.
  for (const float sample : clip.samples()) put(static_cast<std::int16_t>(std::lround(sample * 32767)));
}

}  // namespace

int main(int count, char** words) {
  const std::string folder = count > 1 ? words[1] : ".";
  for (const auto& [name, clip] : QV::Sounds()) {
    // Only Load is timed, not the writing; it comes before Save, which reads the samples.
    const auto began = std::chrono::steady_clock::now();
    clip->Load();
    const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - began;
    Save(folder + "/" + std::string(name) + ".wav", *clip);
    std::printf("%-10s %6.2f s, made in %.2f ms\n", name.data(),
                static_cast<double>(clip->samples().size()) / clip->rate(), took.count());
  }
}
