#include "model/context/model_context.h"

#include "config/game_data.h"
#include "foundation/time/server_time.h"
#include "model/alliance/alliance.h"
#include "model/context/home_world.h"
#include "model/context/player_actions.h"
#include "model/context/player_ui.h"
#include "model/requirements/predicate_cache.h"
#include "model/requirements/requirements.h"

namespace vorn {

ModelContext::ModelContext(const GameData& data)
    : now([] { return ServerTime::Instance().GetCurrentTime(); }),
      clientFeatures([this](const config::RequirementTemplate& requirement) {
        return Requirements::Eval(&requirement, *this);
      }),
      data_(&data),
      ui_(std::make_unique<PlayerUi>()),
      actions_(std::make_unique<PlayerActions>()),
      alliances_(std::make_unique<AllianceRegistry>(*this)),
      predicates_(std::make_unique<PredicateCache>()) {}

ModelContext::~ModelContext() = default;

void ModelContext::SetData(const GameData& data) {
  data_ = &data;
  predicates_->Clear();
  configChanged.Raise();
}

void ModelContext::SetClientContext(const config::ClientContext* context) {
  clientContext_ = context;
  clientContextChanged.Raise();
}

bool ModelContext::IsFeatureEnabled(ClientFeatureType type) const {
  return clientFeatures.IsFeatureEnabled(*data_, type);
}

void ModelContext::SetUi(std::unique_ptr<PlayerUi> ui) {
  ui_ = std::move(ui);
}

void ModelContext::SetActions(std::unique_ptr<PlayerActions> actions) {
  actions_ = std::move(actions);
}

}  // namespace vorn
