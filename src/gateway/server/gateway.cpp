/*
 * Takes calls off the TLS connections and has them answered one at a time, under a single mutex.
 * Serve is the loop of one connection: it looks for a fault that a test has asked for, lets Answer
 * do the work, and frames the reply. Answer decodes a payload before it takes its turn, so that
 * parsing holds up nobody else. A FrameError leaves Answer and ends the connection, while other
 * exceptions become a reply. The methods for operators and tests take the same mutex, since they
 * reach the same accounts and game.
 */
#include "gateway/server/gateway.h"

#include "foundation/codec/wire_error.h"
#include "gateway/server/logins.h"
#include "gateway/server/server_log.h"
#include "net/transport/request_reader.h"
#include "system/files/folder_lock.h"
#include "system/network/client_stream.h"
#include "system/random/global_random.h"

namespace vorn {
namespace {

using network::GatewayStatus;

constexpr char kKeyFile[] = "key.pem";
constexpr int32_t kCallFailed = 500;

// The key is for its owner's eyes only, as is every file that Folder writes.
Certificate LoadOrMakeCertificate(Folder folder) {
  // Made only when it is missing, so that clients which trust the certificate can still connect
  // after a restart.
  if (!folder.Has(kKeyFile)) {
    folder.Write(kKeyFile, Certificate("localhost", std::chrono::years(30)).SecretPem());
  }
  try {
    Certificate certificate = Certificate::FromSecretPem(folder.ReadRequired(kKeyFile));
    // Written at each start, so that the copy for clients fits the key even if it was deleted or
    // changed.
    folder.Write(Gateway::kCertificateFile, certificate.Pem());
    return certificate;
  } catch (const TlsError&) {
    // A damaged key isn't replaced unasked, because clients that hold the old certificate would no
    // longer accept the gateway.
    throw TlsError(folder.PathOf(kKeyFile).string() + " is damaged; delete it to have a new one");
  }
}

template <class Request>
Request DecodeRequest(std::string_view payload) {
  try {
    // A payload that ends too early is reported by this flag, a malformed one by a WireError. Both
    // become a FrameError, the one kind that Answer lets through.
    bool truncated = false;
    Request request = veskel::FromBytes<Request>(payload, &truncated);
    if (!truncated) return request;
  } catch (const veskel::WireError& error) {
    throw FrameError(error.what());
  }
  throw FrameError("The request is cut off");
}

// None when the call is to be answered as ever.
std::optional<NetworkResponse> AnswerWithStatus(const std::optional<CallFault>& fault) {
  // A LineFault has no reply of its own: Serve acts on it, before or after the call is applied.
  if (!fault || std::holds_alternative<LineFault>(*fault)) return std::nullopt;
  NetworkResponse reply;
  // A GatewayStatus goes into the header and leaves the payload empty, whereas a RespStatus
  // travels inside an encoded BatchResp under a sound header.
  if (const auto* status = std::get_if<GatewayStatus>(&*fault)) {
    reply.header.status = *status;
  } else {
    reply.payload = GameHost::Refusal(std::get<commands::RespStatus>(*fault), "As a test asked");
  }
  return reply;
}

}  // namespace

// Members are initialised in the order of the class. The lock thus comes before the first write to
// the data folder. now_ adds clockLag_, which needs the accounts, so nothing may call now_ before
// game_ is built. server_ comes last, since its threads may call Serve at once.
Gateway::Gateway(const GatewayOptions& options)
    : now_([this, clock = options.now] { return clock() + clockLag_; }),
      lock_(LockFolder(options.data, "a gateway runs already, with the accounts in")),
      certificate_(LoadOrMakeCertificate(Folder(options.data))),
      content_(certificate_, options.contentPort, options.content, options.data / "content",
               configs_),
      chance_(options.seed.value_or(std::random_device()())),
      accounts_(Folder(options.data)),
      clockLag_(accounts_.KeepClockLag(options.now())),
      game_(Folder(options.resources), Folder(options.data / kStoreKeysFolder),
            Folder(options.data / "game_configs"), accounts_, configs_, content_.Url(), now_,
            options.pace),
      server_(certificate_, options.port, [this](ServerStream& stream) { Serve(stream); }) {}

std::optional<std::string> Gateway::IssueRecoveryCode(const std::string& clide) {
  const std::lock_guard lock(mutex_);
  return accounts_.IssueRecoveryCode(clide, now_());
}

bool Gateway::Give(const std::string& clide, RewardList rewards) {
  const std::lock_guard lock(mutex_);
  return game_.Give(clide, rewards);
}

void Gateway::LetAct(const std::string& clide, commands::VornServiceReq request) {
  const std::lock_guard lock(mutex_);
  game_.LetAct(clide, std::move(request));
}

std::string Gateway::DescribeLive() {
  const std::lock_guard lock(mutex_);
  return game_.DescribeLive();
}

std::optional<model::BattleResultTO> Gateway::LastStoredBattle(const std::string& clide) {
  const std::lock_guard lock(mutex_);
  const std::optional<gateway::Account> account = accounts_.Find(clide);
  // None for an unknown player as well as for one who has no battle yet.
  if (!account || account->battles.empty()) return std::nullopt;
  return *account->battles.back().battleResult;
}

std::optional<model::PlayerTO> Gateway::StoredPlayer(const std::string& clide) {
  const std::lock_guard lock(mutex_);
  return game_.FindPlayer(clide);
}

void Gateway::Serve(ServerStream& stream) {
  RequestReader requests(stream);
  while (const auto request = requests.Next()) {
    // Taken once for each call, because taking uses it up. An empty fault equals none of the three
    // below, so a sound call passes them all.
    const std::optional<CallFault> fault = faults.Take(request->header.service);
    if (fault == CallFault(LineFault::Stall)) continue;
    if (fault == CallFault(LineFault::Cut)) return;
    std::optional<NetworkResponse> reply = AnswerWithStatus(fault);
    if (!reply) {
      Answered answered = Answer(*request);
      if (answered.isToPlayer) requests.Trust();
      reply = std::move(answered.reply);
    }
    // By now the call is applied and stored. A client that sends the batch again with the same
    // token gets the reply that GameHost has kept.
    if (fault == CallFault(LineFault::LoseReply)) return;

    reply->header.tokenid = request->header.tokenid;
    reply->header.timestamp = DateTimeToUnixMs(now_());
    // Set before the frame is written, which is given this header. A payload of 1024 bytes goes
    // out plain and one of 1025 compressed, if the client can read that.
    reply->header.compressed = request->header.supportsCompression && reply->payload.size() > 1024;
    stream.Write(WriteReplyFrame(reply->header, reply->payload));
  }
}

std::unique_lock<std::mutex> Gateway::TakeTurn() {
  std::unique_lock lock(mutex_);
  // Drawn under the lock, as chance_ is shared. Seeding anew for each call makes the draws depend
  // on the order of the calls and not on the thread that serves them, so a given seed can repeat a
  // run.
  SeedGlobalRandom(static_cast<uint32_t>(chance_()));  // each thread has its own
  return lock;
}

Gateway::Answered Gateway::Answer(const NetworkRequest& request) {
  const std::string& service = request.header.service;
  Answered answered;
  NetworkResponse& reply = answered.reply;
  try {
    if (service == "userservice") {
      const auto decoded = DecodeRequest<userservice::BaseReq>(request.payload);
      const auto turn = TakeTurn();
      const userservice::BaseResp answer = AnswerUserRequest(accounts_, decoded, now_());
      answered.isToPlayer = answer.status == userservice::ReqRepStatus::OK;
      reply.payload = veskel::ToBytes(answer);
    } else if (service == "gameservice") {
      const auto batch = DecodeRequest<commands::BatchReq>(request.payload);
      const auto turn = TakeTurn();
      // Asked in the same turn as the answer, so no login can come between the two. It stays set
      // if the game then fails: the ticket was still a valid one.
      answered.isToPlayer = accounts_.Holds(batch.authenticationTicket);
      reply.payload = game_.Answer(batch, request.header.tokenid);
    } else if (service != "ping") {
      // A ping falls through to an empty reply, without taking a turn.
      throw FrameError("There is no such service");
    }
  } catch (const FrameError&) {
    // This handler must stand before the one for std::exception, which would turn garbage into an
    // ordinary reply.
    throw;  // garbage, which ends its connection
  } catch (const UnfitToStore& error) {
    reply.payload = GameHost::Refusal(commands::RespStatus::SERVER_ERROR, error.what());
  } catch (const std::exception& error) {
    Logger::ErrorCh(kServerLog, kCallFailed, "A call to", service, "failed:", error);
    // The payload is still empty here, since each branch assigns it last.
    reply.header.status = GatewayStatus::GW_ERROR;
  }
  return answered;
}

}  // namespace vorn
