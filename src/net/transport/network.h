// What the client asks of a transport: calls to the gateway, one at a time, and their replies.
// Everything happens on the main thread, and no listener is called from inside Send.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>

#include "foundation/collections/event.h"
#include "foundation/time/date_time.h"
#include "records/net/transport.h"
#include "system/network/client_stream.h"

namespace vorn {

struct NetworkResponse {
  network::ServerClientMessageHeader header;
  std::string payload;  // unpacked
};

struct NetworkCall {
  network::ClientServerMessageHeader header;  // an empty token id is filled in
  std::string payload;
  // Called once, however often the call had to be sent; never if the transport gives up.
  std::function<void(const NetworkResponse&)> onResponse;
  TimeSpan timeout{0};  // of each sending; 0: as configured
};

enum class NetworkState : uint8_t { NotConnected, Connecting, Connected };

// Of the connection that there is, or of the last one. The times are the device's.
struct ConnectionInfo {
  NetworkState state = NetworkState::NotConnected;
  DateTime lastSendTime = kMinDateTime;
  DateTime lastReceiveTime = kMinDateTime;
  CertificateFault certificateFault = CertificateFault::None;  // why the last attempt has failed
};

// A listener may disconnect the transport that calls it, but not destroy it.
class INetwork {
 public:
  virtual ~INetwork() = default;

  // Ends in `connected` or, when all attempts have failed, in `disconnected`.
  virtual void Connect() = 0;
  // Drops all calls without a word to their listeners, and raises `disconnected`.
  virtual void Disconnect() = 0;

  // While it is paused nothing is sent or delivered, and nothing times out.
  virtual void Pause() = 0;
  virtual void Resume() = 0;

  virtual void Send(NetworkCall call) = 0;

  // Blocks until all calls are answered, which gives true, or there is no connection, nor one on
  // its way, or the time is up. Their listeners hear of it on a later frame.
  virtual bool FlushCallsBlocking(TimeSpan given) = 0;

  virtual ConnectionInfo Info() const = 0;

  Event<> connected;  // not again when the transport has restored the connection by itself
  Event<> disconnected;
  Event<const NetworkResponse&> pushMessageReceived;  // what answers no call
};

}  // namespace vorn
