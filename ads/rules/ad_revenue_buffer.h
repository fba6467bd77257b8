#pragma once
#include <cstdint>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace QV::Policy {

struct AdValueCapture {  // what one ad earned
  std::string Format;
  std::int64_t ValueMicros = 0;
  std::string Currency;
  int Precision = 0;
};

// Takes what ads earn on whatever thread they tell it, for the main thread to book.
class AdRevenueBuffer {
 public:
  static constexpr std::size_t MaxPending = 256;  // of more, the oldest are lost

  bool Capture(std::string_view format, std::int64_t micros, std::string_view currency, int precision);
  std::vector<AdValueCapture> Drain();  // oldest first

 private:
  std::mutex gate;
  std::vector<AdValueCapture> pending;
};

}  // namespace QV::Policy
