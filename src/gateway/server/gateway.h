// A stand-in for the game's servers: the gateway with its three services, and the content endpoint.
// It serves on threads of its own for as long as it lives, and only this machine.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <mutex>
#include <optional>
#include <random>
#include <string>
#include <type_traits>

#include "foundation/time/device_clock.h"
#include "gateway/server/account_store.h"
#include "gateway/server/content_server.h"
#include "gateway/server/faults.h"
#include "gateway/server/game_host.h"
#include "gateway/server/published_configs.h"
#include "net/transport/frames.h"
#include "records/record.h"
#include "system/digest/md5.h"
#include "system/files/file_descriptor.h"
#include "system/files/packaged_resources.h"
#include "system/network/tls_server.h"

namespace vorn {

struct GatewayOptions {
  std::filesystem::path data;  // for the accounts and the certificate; made if it is missing
  std::filesystem::path resources = PackagedResourcesPath();
  std::filesystem::path content = PackagedResourcesPath().parent_path() / "content";  // is served
  uint16_t port = 0;  // 0: any free one
  uint16_t contentPort = 0;
  std::function<DateTime()> now = DeviceClock::Now;  // called on the gateway's threads
  int32_t pace = 1;                                  // of contests and events, for testers
  std::optional<uint32_t> seed;  // of the players' ids and of what the game draws; of no secret
};

// Any thread may call.
class Gateway {
 public:
  // The file in the data folder that a client needs as its trust store.
  static constexpr char kCertificateFile[] = "certificate.pem";
  // The folder there that has a file for each store that it trusts, named by the public key.
  static constexpr char kStoreKeysFolder[] = "store_keys";

  // It is listening when this returns. Throws for a port that is taken, and for data that can't be
  // read or is another gateway's.
  explicit Gateway(const GatewayOptions& options);

  uint16_t Port() const { return server_.Port(); }
  ContentServer& Content() { return content_; }

  // By which another device gets into that account. None for an unknown one.
  std::optional<std::string> IssueRecoveryCode(const std::string& clide);

  // As an operator would; they wait until he takes them. False for a player who has never played.
  bool Give(const std::string& clide, RewardList rewards);

  // On which day of the live config the offers and the events are.
  std::string DescribeLive();

  // Any of the five config databases, until the gateway ends. Gives the version, which is made from
  // a digest. Clients learn of a live config with their next batch, of others at their next login.
  template <class Record>
  std::string Publish(Record database);

  // ---- For tests ----
  Faults<CallFault> faults;
  void LetAct(const std::string& clide, commands::VornServiceReq request);  // see GameHost
  std::optional<model::PlayerTO> StoredPlayer(const std::string& clide);
  std::optional<model::BattleResultTO> LastStoredBattle(const std::string& clide);
  void CutConnections() { server_.CutConnections(); }
  void RefuseConnections(bool refuse) { server_.RefuseConnections(refuse); }

 private:
  void Serve(ServerStream& stream);
  struct Answered {
    NetworkResponse reply;
    bool isToPlayer = false;  // he has proved to be one
  };
  Answered Answer(const NetworkRequest& request);
  std::unique_lock<std::mutex> TakeTurn();

  const std::function<DateTime()> now_;  // with the lag below
  const FileDescriptor lock_;            // a second gateway would honour a purchase again
  const Certificate certificate_;
  PublishedConfigs configs_;
  ContentServer content_;

  std::mutex mutex_;  // for these: one call is answered at a time
  std::mt19937 chance_;
  AccountStore accounts_;
  const TimeSpan clockLag_;
  GameHost game_;

  TlsServer server_;  // the last, since its threads use all the others
};

template <class Record>
std::string Gateway::Publish(Record database) {
  const std::string version = database.version = Md5Hex(veskel::ToBytes(database));
  const std::lock_guard lock(mutex_);
  if constexpr (std::is_same_v<Record, liveconfig::LiveConfig>) {
    return game_.PublishLive(std::move(database));
  } else {
    configs_.Publish(database);
    if constexpr (std::is_same_v<Record, config::GameConfig>) {
      game_.UseGameConfig(std::move(database));
    }
    return version;
  }
}

}  // namespace vorn
