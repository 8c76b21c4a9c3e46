// The step that tells the gateway what to do, and its players.

#include <map>
#include <utility>

#include "driver/driver.h"
#include "foundation/math/rounding.h"
#include "model/alliance/alliance.h"
#include "model/events/points_event_config.h"
#include "records/config/game.h"
#include "records/config/live.h"
#include "records/support/thinned_database.h"
#include "session/session.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

// Takes one word off the step and looks it up; only an exact match counts, and anything else fails
// the step. Callers name Value themselves, since it can't be deduced from a braced list.
template <class Value>
Value ChooseByWord(Step& step, const std::map<std::string, Value>& choices) {
  const std::string word = step.Word();
  if (!choices.contains(word)) throw StepFailure('"' + word + "\" is none of the choices");
  return choices.at(word);
}

// Works on a copy of the present texts, because the gateway is given the whole table and not a
// single entry. Entries with the same key go first, so publishing a key twice leaves one of it,
// with the same text in every language of the table.
void PublishText(InProcessGateway& gateway, const std::string& key, const std::string& text) {
  langconfig::LangConfig texts = Config::LangConfig();
  std::erase_if(texts.translations, [&](const auto& each) { return each.id == key; });
  langconfig::Translation& published = texts.translations.emplace_back();
  published.id = key;
  for (const auto& language : texts.languages) {
    published.extensions.push_back({.key = language.id, .value = text});
  }
  gateway->Publish(std::move(texts));
}

// Without the records of that id, whatever they are; an empty one leaves all. Nothing is published
// if that changes nothing.
template <class Database>
void PublishWithout(InProcessGateway& gateway, const std::string& resource, std::string_view id,
                    bool& lacksRecord) {
  // Each call starts from the packaged database, so withdrawals don't add up: withdrawing one id
  // brings back the one before.
  const std::string whole = PackagedResources().ReadRequired(resource);
  const std::string rest = WithoutRecord(Database::kType, whole, id);
  // A removal shows in the size, as the rest is then shorter than the whole. The old flag counts
  // too, because a database that lacked a record must be published again to be whole. Withdrawing
  // "a" turns the flag from false to true and publishes; "" turns it back and publishes; a second
  // "" does nothing.
  const bool lackedRecord = std::exchange(lacksRecord, rest.size() < whole.size());
  if (lackedRecord || lacksRecord) gateway->Publish(veskel::FromBytes<Database>(rest));
}

// What another player sends that concerns this one.
commands::VornServiceReq ReadRequest(Step& step) {
  using Type = commands::ReqRepType;
  const std::string& self = User().clide;
  if (step.Take("say")) {
    return {.type = Type::SendChat,
            .sendChat = commands::ReqSendChat{.message = step.Word(),
                                              .scope = model::ChatTO::Scope::Alliance}};
  }
  if (step.Take("whisper")) {
    return {
        .type = Type::SendChat,
        .sendChat = commands::ReqSendChat{
            .message = step.Word(), .scope = model::ChatTO::Scope::Whisper, .targetClide = self}};
  }
  // Without a word after it, the request goes to the player's own alliance, which must then exist;
  // with one, to the alliance of that id.
  if (step.Take("apply")) {
    const Alliance* alliance = User().GetAlliance();
    if (step.AtEnd() && !alliance) throw StepFailure("the player has no alliance");
    return {.type = Type::RequestMembership,
            .requestMembership = commands::ReqRequestMembership{
                .allianceId = step.AtEnd() ? alliance->Id() : step.Word()}};
  }
  if (step.Take("lock")) {
    const liveconfig::PointsEvent* event =
        Online().Context().PointsEvents().GetCurrentRunningPointsEvent();
    if (!event) throw StepFailure("there is no event");
    return {.type = Type::LockRaidBase,
            .lockRaidBase = commands::ReqLockRaidBase{.eventId = event->id, .baseId = step.Word()}};
  }
  if (step.Take("kick")) {
    return {.type = Type::KickMember, .kickMember = commands::ReqKickMember{.clide = self}};
  }
  if (step.Take("appoint")) {
    return {.type = Type::ChangeRole,
            .changeRole = commands::ReqChangeRole{.clide = self, .newRole = step.Word()}};
  }
  if (step.Take("abdicate")) {
    return {.type = Type::Abdicate, .abdicate = commands::ReqAbdicate{.newKingClide = self}};
  }
  // Whatever matched no word above has to be one of these two, or the step fails.
  const bool approved = ChooseByWord<bool>(step, {{"approve", true}, {"decline", false}});
  return {.type = Type::ApproveMembership,
          .approveMembership = commands::ReqApproveMembership{.approved = approved, .clide = self}};
}

}  // namespace

// The id is tried in both databases, each with its own flag, so the script needn't say which holds
// it.
void Driver::Withdraw(std::string_view id) {
  InProcessGateway& gateway = RunningGateway();
  PublishWithout<config::GameConfig>(gateway, "gameconfig", id, lacksGameRecord_);
  PublishWithout<liveconfig::LiveConfig>(gateway, "liveconfig", id, lacksLiveRecord_);
}

void Driver::TellGateway(Step& step) {
  if (step.Take("stop")) return Running().gateway.Stop();
  if (step.Take("start")) return Running().gateway.Start();
  InProcessGateway& gateway = RunningGateway();
  if (step.Take("mend")) {
    gateway->faults.Clear();
    gateway->Content().faults.Clear();
    // An empty id restores what was withdrawn; published texts aren't taken back.
    Withdraw("");
  } else if (step.Take("withdraw")) {
    Withdraw(step.Word());
  } else if (step.Take("publish")) {
    // Read on its own line, since the order in which the arguments of one call are evaluated isn't
    // fixed and the two words could change places.
    const std::string key = step.Word();
    PublishText(gateway, key, step.Word());
  } else if (step.Take("download")) {
    using enum DownloadFault;
    // The words come as part, fault and number, so `download X cut 2` adds Cut for X with 2.
    const std::string part = step.Word();
    const auto fault = ChooseByWord<DownloadFault>(step, {{"not-found", NotFound},
                                                          {"server-error", ServerError},
                                                          {"damaged", Damaged},
                                                          {"cut", Cut}});
    gateway->Content().faults.Add(part, fault, RoundToInt(step.Number()));
  } else if (step.Take("call")) {
    using enum LineFault;
    const std::string part = step.Word();
    const auto fault =
        ChooseByWord<LineFault>(step, {{"stall", Stall}, {"cut", Cut}, {"lose-reply", LoseReply}});
    gateway->faults.Add(part, fault, RoundToInt(step.Number()));
  } else if (step.Take("player")) {
    ExpectPlayer();
    const std::string clide = step.Word();
    gateway->LetAct(clide, ReadRequest(step));
  }
}

}  // namespace vorn
