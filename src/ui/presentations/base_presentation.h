// The state and the operations of a screen, apart from the dialog that shows them. ViewFactory
// makes and shows it; the player and the config are the session's.
#pragma once

#include <functional>
#include <optional>
#include <stdexcept>

#include "config/features/client_feature_flags.h"
#include "records/forward.h"

namespace vorn {

class GameData;

class BasePresentation {
 public:
  virtual ~BasePresentation() = default;

  virtual void Initialise() {}
  virtual void Dispose() {}  // when the dialog that showed it is destroyed

  // ---- For one that is shown ----
  virtual const config::MavelAsset* GetDialogAssetFromConfig(const GameData&) const {
    throw std::logic_error("This presentation has no dialog.");
  }
  virtual std::optional<ClientFeatureType> GetFeatureFlag() const { return {}; }

  std::function<void()> closeAction;  // the view's
  virtual void DoClose() {
    if (const auto close = closeAction) close();
  }
};

}  // namespace vorn
