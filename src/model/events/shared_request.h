// A question to the server that is under way once at most, however many wait for its answer.
#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "foundation/collections/event.h"

namespace vorn {

template <class Answer>
class SharedRequest {
 public:
  using Done = std::function<void(const Answer*)>;  // null: there is no answer

  // `done` is called once, unless the subscription has ended by then. Unless the question is under
  // way, `send` is called: it sees to it that Finish follows, and gives its hold on the reply.
  template <class Send>
  Subscription Await(Done done, Send send) {
    const bool isUnderWay = round_ != nullptr;
    if (!isUnderWay) round_ = std::make_shared<Round>();
    const std::shared_ptr<Round> round = round_;  // `send` may finish it
    Subscription waiting = round->answered.Subscribe(std::move(done));
    if (!isUnderWay) round->reply = send();
    return waiting;
  }

  // Who asks again from inside his call begins a new round.
  void Finish(const Answer* answer) {
    if (const auto round = std::exchange(round_, nullptr)) round->answered.Raise(answer);
  }

 private:
  struct Round {
    Event<const Answer*> answered;
    Subscription reply;
  };
  std::shared_ptr<Round> round_;
};

}  // namespace vorn
