// Founding alliances, their settings, and looking for one.
#include <unicode/normalizer2.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "config/operations/flags.h"
#include "foundation/text/letter_case.h"
#include "foundation/text/split.h"
#include "foundation/text/utf8.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "gateway/game/society/bots.h"
#include "gateway/game/society/news.h"
#include "model/alliance/alliance_effects.h"
#include "model/alliance/alliance_roles.h"
#include "system/text/char_utils.h"

namespace vorn {
namespace {

using gateway::AllianceRecord;

// ---- Founding and settings ----

commands::RespCreateAlliance CreateAlliance(ServedPlayer& player,
                                            const commands::ReqCreateAlliance& request) {
  using Status = commands::RespCreateAlliance::CreateAllianceStatus;
  const config::AllianceRole* leader = GetCreatorRole(player.Data());
  // All of this is checked before PayForAlliance, so a refusal costs him nothing. The length
  // counts without the blanks around the name: with a minimum of 3, " ab " has 2 and is refused.
  if (!leader || FindMembership(player) || !IsValidNameInput(request.name) ||
      Utf16Length(Trim(request.name)) < player.Data().Globals().minAllianceName) {
    return {.status = Status::OutOfDate};
  }
  PayForAlliance(player.User());
  model::AllianceTO info{.id = player.MakeId("alliance"),
                         .name = request.name,
                         .modifyTime = static_cast<uint64_t>(player.nowMs),
                         .league = 1,
                         .creationTimestamp = player.nowMs,
                         .faction = player.Store().profile->faction};
  // Several alliances may bear one name, and nameId tells them apart. The new one gets one more
  // than the highest so far: beside namesakes with 0 and 3 it gets 4. Only names that are exactly
  // equal count.
  for (const AllianceRecord& other : player.society.alliances) {
    if (other.info->name == info.name) info.nameId = std::max(info.nameId, other.info->nameId + 1);
  }
  // His own follows, unless his game ends before.
  info.flag = RandomAllianceFlag(player.Data(), player.MakeRandom().Range(0, 1000));

  // AddMember and PlanApplications must work on the record in the society's list. `info` has been
  // moved from by then, which is why the reply reads the id from `founded`.
  AllianceRecord& founded = player.society.alliances.emplace_back();
  founded.info = std::move(info);
  AddMember(player, founded, leader->id);
  PlanApplications(player, founded);
  return {.allianceId = founded.info->id, .alliance = Describe(founded), .status = Status::Success};
}

// Only the others hear of it: he is ahead of his own news.
template <class Change>
void ChangeInfo(ServedPlayer& player, bool config::AllianceRole::*right, Change change) {
  // The common way of KeepSettings and KeepAllianceFlag. `right` points to the flag of a role that
  // the change calls for, and `change` edits the info in place. Whoever lacks that right is passed
  // over without an error.
  const Membership own = FindMembership(player);
  // This must also turn away a player without an alliance, since the next line follows
  // own.alliance.
  if (!HasRight(player.Data(), own, right)) return;
  model::AllianceTO& info = *own.alliance->info;
  change(info);
  // Grows with every change, even if two fall in one millisecond or the clock lags behind: after
  // 5000, a change at 4990 gives 5001, and one at 8000 gives 8000.
  info.modifyTime = std::max<uint64_t>(info.modifyTime + 1, player.nowMs);

  // Described only after the change, so that the members get the new values.
  gateway::News news{.notification = commands::NotificationTO{
                         .type = commands::NotificationType::AllianceInfoUpdated,
                         .allianceInfoUpdated = Describe(*own.alliance)}};
  for (const model::AllianceMemberTO& member : own.alliance->members) {
    if (member.clide != player.Clide()) news.clides.push_back(member.clide);
  }
  Tell(player, std::move(news));
}

void KeepSettings(ServedPlayer& player, const commands::ReqUpdateAllianceSettings& settings) {
  ChangeInfo(player, &config::AllianceRole::canChangeSettings, [&](model::AllianceTO& info) {
    info.type = settings.type;
    info.moto = settings.moto;
    // The exchange stores the new text and gives the old one. The timestamp moves only if they
    // differ, so saving other settings doesn't make an old message look new.
    if (std::exchange(info.motd, settings.motd) != settings.motd) info.motdTimestamp = player.nowMs;
  });
}

void KeepAllianceFlag(ServedPlayer& player, const commands::ReqSetAllianceFlag& request) {
  if (!request.flag) return;
  const config::AllianceFlag& flag = *request.flag;
  // A part may be left out, with an empty id. An id without a part behind it is one that the
  // config doesn't know. The void pointer lets one test serve all three types of part.
  const auto isKnown = [](const std::string& id, const void* part) { return part || id.empty(); };
  if (!isKnown(flag.background_id, flag.background()) ||
      !isKnown(flag.foreground_id, flag.foreground()) || !isKnown(flag.emblem_id, flag.emblem())) {
    return;  // others couldn't show it
  }
  ChangeInfo(player, &config::AllianceRole::canChangeFlag,
             [&](model::AllianceTO& info) { info.flag = flag; });
}

// ---- Looking for one ----

// Those of most honour first.
std::vector<model::AllianceTO> ListAlliances(
    const ServedPlayer& player, const std::function<bool(const AllianceRecord&)>& isWanted) {
  // Shared by search and recommendations, which differ only in `isWanted`. The cut comes after the
  // sorting, so of 120 matches the 50 with the most honour remain. Among equals the order of the
  // society's list holds, as the sort is stable.
  constexpr size_t kMost = 50;
  std::vector<model::AllianceTO> found;
  for (const AllianceRecord& alliance : player.society.alliances) {
    if (isWanted(alliance)) found.push_back(Describe(alliance));
  }
  std::ranges::stable_sort(found, std::greater(), &model::AllianceTO::honor);
  if (found.size() > kMost) found.resize(kMost);
  return found;
}

// Whoever looks for "Küstenwache" may have no ü on his keyboard.
std::string WithoutAccents(std::string_view text) {
  // NFD splits "ü" into "u" and a combining mark. With the marks dropped and the rest in lower
  // case, "Küstenwache" becomes "kustenwache". Letters that don't decompose, such as "ø", stay as
  // they are.
  UErrorCode error = U_ZERO_ERROR;
  icu::UnicodeString letters = icu::Normalizer2::getNFDInstance(error)->normalize(
      icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), text.size())), error);
  // Goes backwards, so that a removal doesn't shift the letters still to be looked at.
  for (int32_t at = letters.length() - 1; at >= 0; --at) {
    if (u_charType(letters[at]) == U_NON_SPACING_MARK) letters.remove(at, 1);
  }
  std::string plain;
  return ToLower(letters.toUTF8String(plain));
}

commands::RespFindAlliance SearchAlliances(ServedPlayer& player,
                                           const commands::ReqFindAlliance& search) {
  // The term and the names go through the same folding, so "KUSTEN" finds "Küstenwache". An empty
  // term is found in every name, which leaves the faction as the only filter; an empty factionId
  // admits all factions.
  const std::string term = WithoutAccents(Trim(search.searchTerm));
  commands::RespFindAlliance reply;
  for (model::AllianceTO& alliance : ListAlliances(player, [&](const AllianceRecord& each) {
         return WithoutAccents(each.info->name).find(term) != std::string::npos &&
                (search.factionId.empty() || each.info->faction == search.factionId);
       })) {
    reply.allianceSearch.push_back({.alliance = std::move(alliance)});
  }
  return reply;
}

commands::RespGetAllianceRecommendations RecommendAlliances(
    ServedPlayer& player, const commands::ReqGetAllianceRecommendations&) {
  const std::string faction = player.Store().profile->faction;
  // Proposes only what is open to him: alliances of his own faction that have room and aren't
  // closed.
  return {.alliances = ListAlliances(player, [&](const AllianceRecord& each) {
            return each.info->faction == faction && !IsFull(player.Data(), each) &&
                   each.info->type != model::AllianceTO::AllianceType::Closed;
          })};
}

veskel::Box<commands::RespGetAllianceMembers> ListMembers(
    ServedPlayer& player, const commands::ReqGetAllianceMembers& request) {
  const AllianceRecord* alliance = FindAlliance(player.society, request.allianceId);
  // An unknown id gives null, which differs from an alliance with an empty member list. Any
  // alliance may be asked for, not just his own.
  if (!alliance) return nullptr;
  return commands::RespGetAllianceMembers{.members = alliance->members};
}

commands::RespOnlineStatus ShowWhoIsOnline(ServedPlayer& player, const commands::ReqOnlineStatus&) {
  commands::RespOnlineStatus reply;
  const Membership own = FindMembership(player);
  // Outside an alliance there are no mates, and the reply stays empty.
  if (!own) return reply;
  player.ForEachOther([&](const gateway::Account& other) {
    const model::PlayerTO& mate = *other.player;
    // The other accounts include players without an alliance, so the null test must come first.
    // Each mate is reported with a time, not with a yes or no.
    if (!mate.alliance || mate.alliance->id != own.alliance->info->id) return;
    reply.onlineStatus.push_back(
        {.clide = mate.profile->clide, .timestamp = mate.profile->previousOnlineTime});
  });
  return reply;
}

}  // namespace

// Handlers under Answer return a reply, which belongs to the response field named beside the
// request field. Those under Audit return nothing, so KeepSettings and KeepAllianceFlag have no
// status to refuse with.
void AddAllianceOperations(Operations& operations) {
  using Req = VornServiceReq;
  using Resp = VornServiceResp;
  operations.Answer(ReqRepType::CreateAlliance, &Req::createAlliance, &Resp::createAlliance,
                    CreateAlliance);
  operations.Audit(ReqRepType::UpdateAllianceSettings, &Req::updateAllianceSettings, KeepSettings);
  operations.Audit(ReqRepType::SetAllianceFlag, &Req::setAllianceFlag, KeepAllianceFlag);

  operations.Answer(ReqRepType::FindAlliance, &Req::findAlliance, &Resp::findAlliance,
                    SearchAlliances);
  operations.Answer(ReqRepType::GetAllianceRecommendations, &Req::getAllianceRecommendations,
                    &Resp::getAllianceRecommendations, RecommendAlliances);
  operations.Answer(ReqRepType::GetAllianceMembers, &Req::getAllianceMembers,
                    &Resp::getAllianceMembers, ListMembers);
  operations.Answer(ReqRepType::OnlineStatus, &Req::onlineStatus, &Resp::onlineStatus,
                    ShowWhoIsOnline);
}

}  // namespace vorn
