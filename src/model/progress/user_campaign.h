// How far the user has got in the campaigns: which nodes were played and won, and what was already
// looted there.
#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "model/profile/kept_records.h"
#include "model/profile/player_component.h"
#include "model/profile/stored_resources.h"
#include "records/net/model.h"

namespace vorn {

class PlayerCampaignGroup;

class PlayerCampaignNode {
 public:
  PlayerCampaignNode(PlayerCampaignGroup& group, const config::CampaignNode& node)
      : group_(group), template_(node) {}

  PlayerCampaignGroup& Group() const { return group_; }
  const config::CampaignNode& Template() const { return template_; }

  bool started = false;
  bool completed = false;  // won
  StoredResources raided;  // taken from the base in all battles so far

  bool CanPlay() const;  // not won yet, and the node before it is

  // Null when the battle costs nothing.
  const config::Resource* GetCostToPlay() const;

  // Pays and starts the battle, unless a troop that it takes is still on its way back; then the
  // player is offered to fetch it. `onlyIfPlayable` spares a node that can't be played.
  void Play(bool onlyIfPlayable);

 private:
  bool AreTroopsBack() const;

  PlayerCampaignGroup& group_;
  const config::CampaignNode& template_;
};

class PlayerCampaignGroup {
 public:
  PlayerCampaignGroup(UserProfile& user, const config::CampaignGroup& group);
  PlayerCampaignGroup(const PlayerCampaignGroup&) = delete;
  PlayerCampaignGroup& operator=(const PlayerCampaignGroup&) = delete;

  void PopulateFromTO(const model::PlayedCampaignGroupTO& to);
  model::PlayedCampaignGroupTO PopulateToTO() const;

  UserProfile& User() const { return user_; }
  const config::CampaignGroup& Template() const { return template_; }

  // One for each node of the config, in its order.
  std::deque<PlayerCampaignNode>& Nodes() { return nodes_; }
  const std::deque<PlayerCampaignNode>& Nodes() const { return nodes_; }
  PlayerCampaignNode* FindNode(std::string_view nodeId);
  PlayerCampaignNode* GetCurrentNode();  // the first that isn't won; null when all are

  bool IsComplete() const;
  int32_t GetCompletedCount() const;

 private:
  UserProfile& user_;
  const config::CampaignGroup& template_;
  std::deque<PlayerCampaignNode> nodes_;
  KeptRecords<model::PlayedCampaignNodeTO> keptNodes_;
};

class UserCampaign : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;

  void PopulateFromTO(const model::PlayerTO& to) override;
  void PopulateToTO(model::PlayerTO& to) const override;

  // Null when the user never was there. Groups and nodes stay where they are.
  PlayerCampaignGroup* FindGroup(std::string_view groupId);
  const PlayerCampaignGroup* FindGroup(std::string_view groupId) const;
  PlayerCampaignGroup& FindOrAddGroup(const config::CampaignGroup& group);

  // How many nodes of the campaign are won, or of an equivalent one where there are more.
  int32_t GetCompletedCountIncludingEquivalent(const config::CampaignGroup& group) const;

 private:
  std::deque<PlayerCampaignGroup> groups_;
  KeptRecords<model::PlayedCampaignGroupTO> keptGroups_;
};

// In the player's words; empty for null.
std::string GetTitle(const config::CampaignGroup* group);
std::string GetDescription(const config::CampaignGroup* group);
std::string GetTitle(const config::CampaignNode* node);
std::string GetDescription(const config::CampaignNode* node);

// Whether the level brings the troops itself, or else admits only some of the player's.
bool HasForcedTroops(const config::CampaignLevel* level);
bool HasTroopList(const config::CampaignLevel* level);

}  // namespace vorn
