#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace platform {

struct OwnScore {
  std::int64_t rank = -1, score = -1;  // -1: none
  std::string note;                    // for the log
};
struct ScoreRows {
  bool valid = false;
  std::string status;  // when it is not
  struct Row {
    std::string player;
    int rank = 0;
  };
  std::vector<Row> rows;
};

// Leaderboards and achievements of the platform's games service. Boards are all-time and public.
class Games {
 public:
  using Done = std::function<void(bool success)>;

  virtual ~Games() = default;
  virtual bool Exists() const = 0;                                // on this phone; without it no button leads there
  virtual void SignIn(std::function<void(int status)> then) = 0;  // 0: signed in
  virtual bool SignedIn() const = 0;
  virtual std::string PlayerId() const = 0;

  virtual void PostScore(std::int64_t score, const std::string& board, Done then) = 0;
  virtual void ReadOwnScore(const std::string& board, std::function<void(const OwnScore&)> then) = 0;
  virtual void LoadScores(const std::string& board,
                          std::function<void(const ScoreRows&)> then) = 0;  // the player's row

  virtual void Unlock(const std::string& achievement, Done then) = 0;
  virtual void LoadAchievements(std::function<void(const std::vector<std::string>& unlocked)> then) = 0;

  virtual void ShowBoard(const std::string& board) = 0;
  virtual void ShowAchievements() = 0;
};

}  // namespace platform
