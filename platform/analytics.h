/*
 * The interface through which events, screens and facts about the player reach an analytics
 * service, and which switches collecting on or off.
 */
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace platform {

class Analytics {
 public:
  struct Parameter {
    std::string name;
    // The type counts in comparisons too: the integer 1 and the double 1.0 are not equal.
    std::variant<std::string, std::int64_t, double> value;
    bool operator==(const Parameter&) const = default;
  };

  virtual ~Analytics() = default;
  virtual void Collect(bool on) = 0;
  virtual void Log(const std::string& event, const std::vector<Parameter>& parameters) = 0;
  virtual void LogScreen(const std::string& name, const std::string& screen_class) = 0;
  virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
  virtual void SetUserId(const std::optional<std::string>& id) = 0;  // none clears it
};

}  // namespace platform
