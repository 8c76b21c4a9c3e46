/*
 * Handles four kinds of news about the user's alliance, each as a class that is reached only
 * through its registration at the end. The payload is applied to the Alliance object that the user
 * has now, or becomes a line in its chat; two kinds also offer a toast. How much a notification
 * may change depends on its period: a new alliance record and new perks are taken over only live,
 * while project states and gift lines also take the past. Without an alliance, the record and the
 * project news change nothing.
 */
#include "model/notifications/alliance_notifications.h"

#include <fmt/ranges.h>

#include "config/entities/chests.h"
#include "config/game_data.h"
#include "config/language/resource_texts.h"
#include "config/language/text_fields.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_projects.h"
#include "model/chat/chats_manager.h"
#include "model/context/analytics.h"
#include "model/context/model_context.h"
#include "model/notifications/notification_kinds.h"
#include "model/profile/player_env.h"
#include "model/profile/player_name.h"
#include "model/profile/user_profile.h"

namespace vorn {
namespace {

using commands::NotificationTO;

// Only the live hook is overridden, so records that come with the sync or from the past are not
// applied by this class.
class AllianceInfoUpdatedNotification
    : public NotificationOf<&NotificationTO::allianceInfoUpdated> {
 public:
  using NotificationOf::NotificationOf;

 private:
  void OnAddedLive() override {
    Alliance* alliance = User().GetAlliance();
    // The record of an alliance that he has left must not overwrite the present one.
    if (!alliance || alliance->Id() != Payload().id) return;
    alliance->PopulateFromTO(Payload());
    ChatsManager& chat = Context().Chat();
    // Comes after PopulateFromTO, so that the chat finds the new record in place. It is asked only
    // while the alliance's channel is the active one.
    if (chat.ActiveChannel().Scope() == ChatScope::Alliance) chat.InsertAllianceMotDIfRequired();
  }
};

class ProjectStatusNotification : public NotificationOf<&NotificationTO::projectStatus> {
 public:
  using NotificationOf::NotificationOf;
  std::optional<ToastTexts> GetToastTexts() const override {
    // The template is looked up by id at each call and is null for a project that the game data
    // doesn't have. Without its name there is no toast.
    if (!Template()) return std::nullopt;
    const std::string name = Lang::Tran(Template()->name);
    const std::vector<Replacement> words = {{"ProjectName", name}};
    return ToastTexts{
        Lang::Tran("project-status-notification-title", words, "Congratulations!"),
        Lang::Tran("project-status-notification-subtitle", words, "[ProjectName] complete!")};
  }

 private:
  const config::AllianceProjectTemplate* Template() const {
    return Context().Data().GetAllianceProjectById(Payload().projectTemplateId);
  }

  void OnAdded(NotificationPeriod period) override {
    Alliance* alliance = User().GetAlliance();
    if (!alliance) return;
    // The period is passed on, since past news comes through here as well. Before the projects are
    // loaded, there is no state to bring up to date.
    if (alliance->Projects().Loaded()) alliance->Projects().UpdateFromTO(Payload(), period);
    // What follows is for the present only: old perk ids would replace those that are valid now,
    // and a completed project would be tracked again.
    if (IsHistoric()) return;

    const std::vector<std::string>& perkIds = Payload().currentPerkIds;
    // The list is the whole set and not a difference, hence Clear before Add. An empty list leaves
    // the present perks alone.
    if (period == NotificationPeriod::Live && !perkIds.empty()) {
      alliance->Perks().Clear();
      alliance->Perks().Add(Context().Data(), perkIds);
      Logger::InfoCh(LogChannels::Alliance,
                     fmt::format("Alliance perk ids updated: {}", fmt::join(perkIds, ", ")));
    }
    // Only projects that cost a resource are tracked, and only once they are completed.
    if (Payload().completed && Template() && Template()->resourceRequired) {
      TrackEvent(
          Context(), "alliance.project.complete",
          {{"ig_item", Template()->id}, {"ig_item_group", "project"}, {"ig_progress", "100"}});
    }
  }
};

class ProjectDonationNotification : public NotificationOf<&NotificationTO::projectDonation> {
 public:
  using NotificationOf::NotificationOf;
  std::optional<ToastTexts> GetToastTexts() const override {
    // Tran dereferences the template, so it has to be checked before any text is made. News
    // without a positive donation gets no toast.
    if (!Template() || Payload().playerDonated <= 0) return std::nullopt;
    return ToastTexts{
        Tran("notification-donation-header", "[PlayerName] has donated [PlayerDonated]"),
        Tran("notification-donation-subheader", "To [ProjectName] [TotalPercentage]%")};
  }

 private:
  void OnAdded(NotificationPeriod) override {
    // The message goes through Tran as well, so an unknown project is not logged.
    if (Template()) Logger::InfoCh(LogChannels::Alliance, GetMessageString());
    Alliance* alliance = User().GetAlliance();
    if (!alliance || !alliance->Projects().Loaded()) return;
    auto* status = alliance->Projects().FindOrCreateStateByTemplateId(Payload().projectTemplateId);
    // The state can be null in spite of the creating call, so it is checked before the donation is
    // entered.
    if (status) status->UpdateDonation(Payload());
  }

  const config::AllianceProjectTemplate* Template() const {
    return Context().Data().GetAllianceProjectById(Payload().projectTemplateId);
  }

  std::string GetMessageString() const {
    return Tran("donated-amount-to-project",
                "[PlayerName] has donated [PlayerDonated] [ResourceType] towards [ProjectName]");
  }

  std::string GetMemberName() const {
    const Alliance* alliance = GetUserAlliance(Context());
    // The name on the member list comes before the one in the payload, which serves for players
    // who aren't on it. If the chosen name is empty, the text says "Someone".
    const AllianceMember* member = alliance ? alliance->Members().Find(Payload().clide) : nullptr;
    const std::string& name = member ? member->name : Payload().playerName;
    return name.empty() ? Lang::Tran("someone", "Someone") : ShownName(name);
  }

  // Template() must not be null here; GetToastTexts and OnAdded check it before they call.
  std::string Tran(std::string_view id, std::string_view fallback) const {
    const config::AllianceProjectTemplate& project = *Template();
    const config::Resource* resource = project.resourceRequired.get();
    const int32_t required = resource ? resource->amount : 0;
    // In 64 bits, because 30,000,000 donated times 100 no longer fits into 32. The division rounds
    // down: 999 of 1000 gives 99, so 100 shows only when the goal is reached, and 1500 of 1000
    // gives 150. A project that requires nothing counts as 100, which also avoids a division by
    // zero.
    const int64_t percent = required < 1 ? 100 : int64_t{Payload().totalDonated} * 100 / required;
    const std::string resourceName =
        resource ? Lang::Tran(GetResourceNameId(resource->type), "") : "";
    return Lang::Tran(id,
                      {{"PlayerName", GetMemberName()},
                       {"ProjectName", Lang::Tran(project.name)},
                       {"TotalDonated", AddCommasToNumber(Payload().totalDonated)},
                       {"PlayerDonated", AddCommasToNumber(Payload().playerDonated)},
                       {"ResourceType", resourceName},
                       {"TotalRequired", AddCommasToNumber(required)},
                       {"TotalPercentage", std::to_string(percent)}},
                      fallback);
  }
};

class AllianceGiftNotification : public NotificationOf<&NotificationTO::allianceGift> {
 public:
  using NotificationOf::NotificationOf;

 private:
  void OnAdded(NotificationPeriod) override {
    std::string gift = GetChestName();
    // A gift without a chest name still gets a line, with a general word for it.
    if (gift.empty()) gift = Lang::Tran("generic-gift", "gift");
    const std::string line = Lang::Tran("alliance-gift-notification-text",
                                        {{"sender", ShownName(Payload().senderName)},
                                         {"recipient", ShownName(Payload().receiverName)},
                                         {"gift", gift}},
                                        "[sender] just gifted [recipient] a [gift]");
    // A text can come out empty, and then the chat gets no blank line.
    if (line.empty()) return;
    Context().Chat().AddToAllianceChat(line, Timestamp(), /*isOld=*/IsHistoric(), "",
                                       Payload().senderAvatar.get());
  }

  std::string GetChestName() const {
    const GameData& data = Context().Data();
    const std::string& name = Payload().shopChestName;
    if (name.empty()) return {};
    // Such a name isn't the id of a text. The name to show is made from the client chest with the
    // user's own query environment; if the chest isn't found, the raw name has to do.
    if (IsAutogenerated(name)) {
      const config::ClientChestTemplate* chest = data.GetClientChestById(Payload().clientChestId);
      if (!chest) return name;
      const QueryEnv env = GetQueryEnv(User());
      return GetChestTexts(env, GetChestDetails(env, *chest)).name;
    }
    // Other names are ids of texts. If a shop offer has the same name, the number of its chests is
    // added: three chest ids give a quantity of 3, and a single one is shown with its quantity,
    // too. Without an offer the bare text is used.
    const auto* offer =
        Find(data.shopChests, [&name](const auto& item) { return item.name == name; });
    if (!offer) return Lang::Tran(name);
    return AddXQuantityToString(Lang::Tran(name), static_cast<int32_t>(offer->chestIds.size()),
                                /*reverseIt=*/true, /*evenForOneItem=*/true);
  }
};

}  // namespace

// The classes are local to this source, so this function is the only way to them from outside. It
// ties each class to one type of notification.
void RegisterAllianceNotifications(NotificationKinds& kinds) {
  using Type = commands::NotificationType;
  kinds.Register<AllianceInfoUpdatedNotification>(Type::AllianceInfoUpdated);
  kinds.Register<ProjectStatusNotification>(Type::ProjectStatus);
  kinds.Register<ProjectDonationNotification>(Type::ProjectDonation);
  kinds.Register<AllianceGiftNotification>(Type::AllianceGift);
}

}  // namespace vorn
