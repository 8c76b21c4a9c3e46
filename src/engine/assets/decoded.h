// The content of an asset, which the Decoder may still be working on. Whoever needs it sooner
// waits, so nobody sees it half done.
#pragma once

#include <exception>
#include <future>
#include <string>
#include <utility>

#include "foundation/logging/logger.h"

namespace vorn {

template <class T>
class Decoded {
 public:
  explicit Decoded(T value) : value_(std::move(value)) {}

  // If that fails, the error is logged and the present value stays.
  void Expect(std::future<T> coming, std::string assetName) {
    coming_ = std::move(coming);
    assetName_ = std::move(assetName);
  }

  T& Get() const {
    if (coming_.valid()) Take();
    return value_;
  }
  bool IsExpected() const { return coming_.valid(); }  // Get() may have to wait

 private:
  void Take() const {
    try {
      value_ = coming_.get();
    } catch (const std::exception& exception) {
      Logger::ErrorCh(LogChannels::Asset, 0, "Could not decode", assetName_ + ":", exception);
    }
  }

  mutable T value_;
  mutable std::future<T> coming_;
  std::string assetName_;
};

}  // namespace vorn
