// A connection to the gateway without a client behind it, for what no client would send.
#pragma once

#include <optional>
#include <string>

#include "gateway/support/test_gateway.h"
#include "net/transport/frames.h"
#include "records/net/user.h"
#include "system/network/client_stream.h"

namespace vorn {

// One connection carries any number of exchanges, one after the other. Bytes that arrive beyond a
// reply stay in the splitter and are the start of the next one.
class RawLine {
 public:
  explicit RawLine(TestGateway& gateway) {
    // TLS is started on a stream that is already connected, so the order matters.
    stream_.Connect("127.0.0.1", gateway->Port());
    stream_.StartTls("localhost", gateway.TrustStore());
  }

  // Framing is apart from sending, so that a test can change or cut the bytes before it passes
  // them to Exchange.
  static std::string Frame(const std::string& service, std::string_view payload,
                           const std::string& tokenId = "token") {
    network::ClientServerMessageHeader header;
    header.service = service;
    header.tokenid = tokenId;
    return WriteRequestFrame(header, payload);
  }

  // None when the connection ends instead.
  std::optional<NetworkResponse> Exchange(std::string_view bytes) {
    stream_.Write(bytes);
    // The splitter is asked before the stream, as a whole reply may be waiting there already. A
    // reply of 10000 bytes takes at least three reads.
    for (char block[4096];;) {
      if (const auto body = splitter_.NextBody()) return ReadReplyFrame(*body);
      const size_t count = stream_.Read(block, sizeof block);
      if (count == 0) return std::nullopt;
      splitter_.Append({block, count});
    }
  }

  userservice::BaseResp Ask(const userservice::BaseReq& request,
                            const std::string& tokenId = "token") {
    return Call<userservice::BaseResp>("userservice", request, tokenId);
  }
  commands::BatchResp Ask(const commands::BatchReq& batch) {
    // Batch 7 goes out as batch-7, so sending it again repeats its token.
    return Call<commands::BatchResp>("gameservice", batch, "batch-" + std::to_string(batch.id));
  }

  // Empty when it is refused.
  userservice::RespAllInOneLogin LogIn(const std::string& pelno = {}) {
    userservice::BaseReq request;
    request.type = userservice::ReqRepType::AllInOneLogin;
    request.reqAllInOneLogin.Ensure().pelno = pelno;
    return Ask(request).respAllInOneLogin.Ensure();
  }

 private:
  // When the connection ends without a reply, value() throws. A test that expects such an end
  // should use Exchange.
  template <class Reply, class Request>
  Reply Call(const std::string& service, const Request& request, const std::string& tokenId) {
    const std::string frame = Frame(service, veskel::ToBytes(request), tokenId);
    return veskel::FromBytes<Reply>(Exchange(frame).value().payload);
  }

  ClientStream stream_;
  FrameSplitter splitter_;
};

}  // namespace vorn
