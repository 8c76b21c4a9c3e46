// A script of what a player does: a step on each line, as words. Quotes keep blanks in a word, and
// a # where a word would begin starts a comment.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace vorn {

// What went otherwise than the script says, or is wrong with the script itself.
class StepFailure : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// An error in the log, which no step that may fail excuses.
class LoggedError : public StepFailure {
 public:
  using StepFailure::StepFailure;
};

// One line, read from left to right. Who asks for a word that isn't there gets a StepFailure.
class Step {
 public:
  explicit Step(std::string_view line);

  bool AtEnd() const { return next_ == words_.size(); }
  bool NextIsText() const { return !AtEnd() && words_[next_].quoted; }

  std::string Word();
  bool Take(std::string_view keyword);  // only if it comes next, without quotes
  float Number();
  std::optional<float> TakeNumber();  // only if one comes next
  void ExpectEnd() const;
  void LeaveRest() { next_ = words_.size(); }

 private:
  struct Token {
    std::string text;
    bool quoted;
  };

  std::vector<Token> words_;
  size_t next_ = 0;
};

}  // namespace vorn
