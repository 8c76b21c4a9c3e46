/*
 * Ties the config, the clock and the player's shared services into one object that the rules reach
 * through a reference. The services are built with a reference back to this context, so they read
 * the current data, live config and time through it. The setters swap a borrowed pointer first and
 * raise their event last, so a listener that reads back sees the new value.
 */
#include "model/context/model_context.h"

#include "config/game_data.h"
#include "foundation/time/server_time.h"
#include "model/alliance/alliance_registry.h"
#include "model/chat/chats_manager.h"
#include "model/events/points_event_config.h"
#include "model/notifications/notifications_manager.h"
#include "model/requirements/predicate_cache.h"
#include "model/requirements/requirements.h"

namespace vorn {
namespace {

// Gives live_ a valid target before SetLive is called, so Live() can dereference it without a null
// check.
const liveconfig::LiveConfig& NoLiveConfig() {
  static const liveconfig::LiveConfig empty;
  return empty;
}

}  // namespace

ModelContext::ModelContext(const GameData& data, const GameFeatures& tunables)
    : clientFeatures([this](const config::RequirementTemplate& requirement) {
        return Requirements::Eval(&requirement, *this);
      }),
      features(tunables),
      now([] { return ServerTime::Instance().GetCurrentTime(); }),
      data_(&data),
      live_(&NoLiveConfig()),
      pointsEvents_(std::make_unique<PointsEventConfig>(*this)),
      alliances_(std::make_unique<AllianceRegistry>(*this)),
      predicates_(std::make_unique<PredicateCache>()),
      notifications_(std::make_unique<NotificationsManager>(*this)),
      chat_(std::make_unique<ChatsManager>(*this)) {}

ModelContext::~ModelContext() = default;

void ModelContext::SetData(const GameData& data) {
  data_ = &data;
  // Cached answers may rest on the old data, so they go before configChanged makes listeners ask
  // again.
  predicates_->Clear();
  events.configChanged.Raise();
}

void ModelContext::SetLive(const liveconfig::LiveConfig& live) {
  live_ = &live;
  events.liveConfigChanged.Raise();
}

void ModelContext::SetClientContext(const config::ClientContext* context) {
  clientContext_ = context;
  events.clientContextChanged.Raise();
}

bool ModelContext::IsFeatureEnabled(ClientFeatureType type) const {
  return clientFeatures.IsFeatureEnabled(*data_, type);
}

}  // namespace vorn
