// Why a battle could not be validated.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>

namespace vorn {

// Numbered as in HTTP, for a host that answers over it.
enum class ValidatorStatus : int32_t {
  BadRequest = 400,         // something is missing or unreadable
  OverLimit = 413,          // it would take more time or memory than a battle may
  SimulationFailed = 500,   // the cause is the nested exception
  ConfigUnavailable = 502,  // likewise
};

class ValidatorException : public std::runtime_error {
 public:
  ValidatorException(ValidatorStatus status, const std::string& message)
      : std::runtime_error(message), status_(status) {}

  ValidatorStatus StatusCode() const { return status_; }

 private:
  ValidatorStatus status_;
};

}  // namespace vorn
