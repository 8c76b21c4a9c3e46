// Tells whoever subscribed that something has changed:
//
//   Event<const Troop&> deployed;                                   // the owner's, who raises it
//   Subscription onDeployed = deployed.Subscribe([this](const Troop& troop) { ... });
//
// Handlers are called in the order in which they subscribed. During a raise any of them may
// subscribe (the new handler is first called by the next raise), end a subscription (that handler
// is called no more), raise the event again, or destroy it. One thread only.
#pragma once

#include <functional>
#include <memory>
#include <utility>

namespace vorn {

class EventBase;

// A handler in the list of its event. Its subscription owns it.
struct EventHandler {
  virtual ~EventHandler() = default;

  EventBase* event = nullptr;  // none once the event is gone
  EventHandler* previous = nullptr;
  EventHandler* next = nullptr;
  int running = 0;    // calls under way
  bool left = false;  // its subscription ended during a call, after which it is deleted
};

// Ends with its owner: keep it as a member of what the handler uses.
class [[nodiscard]] Subscription {
 public:
  Subscription() = default;
  Subscription(Subscription&& other) noexcept : handler_(std::exchange(other.handler_, nullptr)) {}
  Subscription& operator=(Subscription&& other) noexcept;
  ~Subscription() { Reset(); }

  // Ends it now.
  void Reset();

 private:
  friend EventBase;
  explicit Subscription(EventHandler* handler) : handler_(handler) {}

  EventHandler* handler_ = nullptr;
};

// The part of an event that is the same for all arguments.
class EventBase {
 public:
  EventBase() = default;
  EventBase(const EventBase&) = delete;
  EventBase& operator=(const EventBase&) = delete;
  ~EventBase();

  bool HasSubscribers() const { return first_ != nullptr; }

 protected:
  // One raise under way: its place in the list. The event keeps the place right while the list
  // changes, and ends the raise if it is destroyed itself.
  class Round {
   public:
    explicit Round(EventBase& event);
    Round(const Round&) = delete;
    Round& operator=(const Round&) = delete;
    ~Round();

    // The next handler to call, or nullptr.
    EventHandler* Next() {
      EventHandler* handler = next_;
      if (handler == end_) return nullptr;
      next_ = handler->next;
      return handler;
    }

   private:
    friend EventBase;

    EventBase* event_;
    Round* outer_;
    EventHandler* next_;
    EventHandler* end_ = nullptr;  // the first that subscribed after the start
  };

  // Keeps a handler alive during its call.
  class Call {
   public:
    explicit Call(EventHandler& handler) : handler_(handler) { ++handler.running; }
    Call(const Call&) = delete;
    Call& operator=(const Call&) = delete;
    ~Call() {
      if (--handler_.running == 0 && handler_.left) delete &handler_;
    }

   private:
    EventHandler& handler_;
  };

  Subscription Add(std::unique_ptr<EventHandler> handler);

 private:
  friend Subscription;
  void Remove(EventHandler& handler);

  EventHandler* first_ = nullptr;
  EventHandler* last_ = nullptr;
  Round* rounds_ = nullptr;  // the innermost
};

template <class... Args>
class Event : public EventBase {
 public:
  Subscription Subscribe(std::function<void(Args...)> handler) {
    return Add(std::make_unique<Handler>(std::move(handler)));
  }

  void Raise(Args... args) {
    if (!HasSubscribers()) return;
    Round round(*this);
    while (auto* handler = static_cast<Handler*>(round.Next())) {
      Call call(*handler);
      handler->function(args...);
    }
  }

 private:
  struct Handler : EventHandler {
    explicit Handler(std::function<void(Args...)> toCall) : function(std::move(toCall)) {}
    std::function<void(Args...)> function;
  };
};

}  // namespace vorn
