#include "model/context/model_context.h"

#include "config/game_data.h"
#include "foundation/time/server_time.h"
#include "model/alliance/alliance.h"
#include "model/requirements/predicate_cache.h"
#include "model/requirements/requirements.h"

namespace vorn {

ModelContext::ModelContext(const GameData& data, const GameFeatures& tunables)
    : clientFeatures([this](const config::RequirementTemplate& requirement) {
        return Requirements::Eval(&requirement, *this);
      }),
      features(tunables),
      now([] { return ServerTime::Instance().GetCurrentTime(); }),
      data_(&data),
      alliances_(std::make_unique<AllianceRegistry>(*this)),
      predicates_(std::make_unique<PredicateCache>()) {}

ModelContext::~ModelContext() = default;

void ModelContext::SetData(const GameData& data) {
  data_ = &data;
  predicates_->Clear();
  events.configChanged.Raise();
}

void ModelContext::SetClientContext(const config::ClientContext* context) {
  clientContext_ = context;
  events.clientContextChanged.Raise();
}

bool ModelContext::IsFeatureEnabled(ClientFeatureType type) const {
  return clientFeatures.IsFeatureEnabled(*data_, type);
}

}  // namespace vorn
