// One player's client sends whatever it likes. His mate can log in all the same, and the gateway
// can start again with what it has stored. An input is only the seed of all chance: starting a
// gateway takes longer than many batches.
#include <cstdint>
#include <cstdlib>
#include <optional>
#include <string>

#include "foundation/codec/wire_error.h"
#include "foundation/logging/logger.h"
#include "gateway/support/raw_line.h"
#include "records/support/text_records.h"
#include "sim/battle/validation/packaged_battles.h"
#include "spoiler.h"
#include "system/files/packaged_resources.h"

namespace {

using namespace vorn;
using commands::BatchReq;
using commands::BatchResp;
using commands::VornServiceReq;

// Loaded at the first call and kept, as it is the same for each input.
const GameData& Demo() {
  static const PackagedBattles demo{PackagedResources()};
  return demo.Data();
}

void Require(bool promise) {
  if (!promise) std::abort();
}

// A client with its own connection, logged in and with a faction chosen once constructed. Each
// request travels alone in a batch that carries the next id and the ticket of the last login. The
// gateway is held by reference and has to outlive the player.
class Player {
 public:
  explicit Player(TestGateway& gateway) : gateway_(gateway) {
    LogIn();
    Ask("type: ReqRepType_SelectFaction selectFaction { faction: 'lumarch' }");
  }

  void LogIn() {
    // Ends the old connection, if there is one, and opens another. The login passes on the pelno
    // from the answer before, which is still the default at the first login.
    line_.emplace(gateway_);
    login_ = line_->LogIn(login_.pelno);
    // Batch ids start at 1 again after each login.
    lastId_ = 0;
  }

  // None if the gateway ends the connection.
  std::optional<BatchResp> Send(VornServiceReq request) {
    BatchReq batch;
    batch.id = ++lastId_;
    batch.authenticationTicket = login_.authenticationTicket;
    // Overwrites whatever timestamp the request came with, so a spoiled one does not get through.
    request.timestamp = DateTimeToUnixMs(DeviceClock::Now());
    batch.requests.push_back(std::move(request));
    const auto reply =
        line_->Exchange(RawLine::Frame("gameservice", veskel::ToBytes(batch), "any"));
    if (!reply) return std::nullopt;
    return veskel::FromBytes<BatchResp>(reply->payload);
  }
  // Only for requests that are sure of a reply: the result is used without asking whether the
  // gateway ended the connection.
  BatchResp Ask(const std::string& request) { return *Send(FromText<VornServiceReq>(request)); }

  // Aborts unless the sync succeeds and its reply stays below 2 << 20 bytes, which is 2 MiB. What
  // the other player sends may end up in this reply, so the limit also bounds how far he can swell
  // it.
  void Sync() {
    constexpr size_t kMaxBytes = 2 << 20;
    const BatchResp reply = Ask("type: ReqRepType_Sync reqSync {}");
    Require(reply.status == commands::RespStatus::OK && reply.responses.at(0).respSync);
    Require(veskel::ToBytes(reply).size() < kMaxBytes);
  }

  const std::string& Clide() const { return login_.clide; }

 private:
  TestGateway& gateway_;
  std::optional<RawLine> line_;
  userservice::RespAllInOneLogin login_;
  int32_t lastId_ = 0;
};

// What gets to others, or is kept.
std::string AnyRequest(Spoiler& spoiler, const std::string& mate) {
  // The mate's clide is put between quotes, as the requests are written in the text form of
  // records.
  const std::string toMate = "'" + mate + "'";
  const std::string requests[] = {
      "type: ReqRepType_SendChat sendChat { message: 'a' scope: Scope_Alliance }",
      "type: ReqRepType_SendChat sendChat { message: 'a' scope: Scope_Lumarch }",
      "type: ReqRepType_SendChat sendChat { message: 'a' scope: Scope_Whisper targetClide: " +
          toMate + "}",
      "type: ReqRepType_CreateAlliance createAlliance { name: 'Dawn' }",
      "type: ReqRepType_UpdateAllianceSettings updateAllianceSettings { moto: 'a' motd: 'b' }",
      "type: ReqRepType_SetAllianceFlag setAllianceFlag { flag {} }",
      "type: ReqRepType_SetPersonalFlag setPersonalFlag { flag {} }",
      "type: ReqRepType_NameVillage reqNameVillage { villageName: 'Ada' }",
      "type: ReqRepType_GiftChest giftChest { timeLimitedChestId: 'copper-cluster' message: 'a'"
      "  recipientClide: " +
          toMate + "}",
      "type: ReqRepType_ApproveMembership approveMembership { approved: true clide: " + toMate +
          "}",
      "type: ReqRepType_KickMember kickMember { comment: 'a' clide: " + toMate + "}",
      "type: ReqRepType_LeaveAlliance leaveAlliance {}",
      "type: ReqRepType_Sync reqSync { countryCode: 'XX' }",
      "type: ReqRepType_UpdateSwitches updateSwitches { switches: 'a' }",
      "type: ReqRepType_UpdateRoosters updateRoosters { roosters {} }",
      "type: ReqRepType_UpdatePreviousBattleSetup updatePreviousBattleSetup { squadSelections {} }",
      "type: ReqRepType_SetInAppPurchaseTimelines setInAppPurchaseTimelines { timers {} }",
      "type: ReqRepType_StartCampaignBattle startCampaignBattle { campaignGroupId: 'first-light' "
      "campaignNodeId: 'first-light-1' }",
      "type: ReqRepType_RecordOngoingBattleInput recordOngoingBattleInput { inputs {} }",
      "type: ReqRepType_EditVillage editVillage { moveBuildings {} }",
  };
  // The text is turned into bytes, the form in which Spoil takes a request and gives it back.
  return TextToBytes(VornServiceReq::kType, spoiler.OneOf(requests));
}

}  // namespace

// The fuzzer calls this once before the first input, so the logger is set up before any gateway
// starts.
extern "C" int LLVMFuzzerInitialize(int*, char***) {
  Logger::Init({});
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  // The input's bytes only seed the spoiler, whose choices then decide which requests are sent and
  // how they are damaged.
  Spoiler spoiler(Demo(), {reinterpret_cast<const char*>(data), size});
  // Long texts of 1 << 20 are half of what Sync allows for a whole reply, so a few of them, if
  // kept and passed on, would break its limit.
  spoiler.longText = 1 << 20;

  // One gateway serves all inputs, as starting one is slow. It is stopped while the stored
  // accounts are deleted, so that it starts without the players of earlier inputs. Otherwise a
  // failure could depend on inputs that came before and not be repeatable from its own.
  static TestGateway gateway;
  gateway.Stop();
  Folder stored = gateway.Data();
  for (const std::string& name : stored.Names()) {
    if (name.starts_with("accounts.")) stored.Delete(name);
  }
  gateway.Start();

  // Both players log in and choose their faction here, before anything is spoiled.
  Player mate(gateway), stranger(gateway);
  const std::string allianceId =
      stranger.Ask("type: ReqRepType_CreateAlliance createAlliance { name: 'Dawn' }")
          .responses.at(0)
          .createAlliance->allianceId;
  // The mate asks for membership and then claims it, in this order, to be in the stranger's
  // alliance. What the stranger sends to the alliance or does to its members then concerns him.
  for (const char* step :
       {"RequestMembership requestMembership", "ClaimMembership claimMembership"}) {
    mate.Ask(std::string("type: ReqRepType_") + step + " { allianceId: '" + allianceId + "' }");
  }
  for (int count = 0; count < 40; ++count) {
    // The loop below may spoil a request many times or not at all, so intact requests are sent
    // among the damaged ones.
    std::string request = AnyRequest(spoiler, mate.Clide());
    while (!spoiler.OneIn(4)) request = spoiler.Spoil(VornServiceReq::kType, request);
    try {
      // A request too damaged to be read throws here before it is sent, and only its round is
      // lost.
      const auto reply = stranger.Send(veskel::FromBytes<VornServiceReq>(request));
      // After a refusal or a closed connection the stranger logs in again, so the remaining rounds
      // still reach the gateway.
      if (!reply || reply->status != commands::RespStatus::OK) stranger.LogIn();
    } catch (const veskel::WireError&) {
    }
  }
  // The mate syncs twice: first on his old connection with the gateway still running, then after a
  // restart and a new login, when the gateway has to make do with what it stored. Either one
  // aborts if the stranger's requests have spoiled his state.
  mate.Sync();
  gateway.Stop();
  gateway.Start();
  mate.LogIn();
  mate.Sync();
  return 0;
}
