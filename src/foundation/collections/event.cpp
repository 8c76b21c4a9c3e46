/*
 * Keeps handlers in a linked list that may change while raises walk over it. Each raise puts a
 * Round on the list at rounds_, and Add, Remove and the event's destructor correct these rounds,
 * so none goes on to a handler that was removed.
 */
#include "foundation/collections/event.h"

namespace vorn {

Subscription& Subscription::operator=(Subscription&& other) noexcept {
  if (this != &other) {
    Reset();
    handler_ = std::exchange(other.handler_, nullptr);
  }
  return *this;
}

void Subscription::Reset() {
  EventHandler* handler = std::exchange(handler_, nullptr);
  if (!handler) return;
  if (handler->event) handler->event->Remove(*handler);
  if (handler->running > 0) {
    // The handler is already out of the list; the last running Call deletes it.
    handler->left = true;
  } else {
    delete handler;
  }
}

EventBase::Round::Round(EventBase& event)
    : event_(&event), outer_(event.rounds_), next_(event.first_) {
  event.rounds_ = this;
}

EventBase::Round::~Round() {
  if (event_) event_->rounds_ = outer_;
}

EventBase::~EventBase() {
  for (EventHandler* handler = first_; handler; handler = handler->next) handler->event = nullptr;
  for (Round* round = rounds_; round; round = round->outer_) {
    round->event_ = nullptr;
    // With next_ equal to end_, Next() gives nullptr and the raise stops without touching the
    // event again.
    round->next_ = round->end_ = nullptr;
  }
}

Subscription EventBase::Add(std::unique_ptr<EventHandler> handler) {
  EventHandler* added = handler.release();
  added->event = this;
  added->previous = last_;
  (last_ ? last_->next : first_) = added;
  last_ = added;
  for (Round* round = rounds_; round; round = round->outer_) {
    // A round at the end of the list gets the new handler as both next_ and end_, so it still
    // stops before calling it.
    if (!round->next_) round->next_ = added;
    if (!round->end_) round->end_ = added;
  }
  return Subscription(added);
}

void EventBase::Remove(EventHandler& handler) {
  (handler.previous ? handler.previous->next : first_) = handler.next;
  (handler.next ? handler.next->previous : last_) = handler.previous;
  for (Round* round = rounds_; round; round = round->outer_) {
    if (round->next_ == &handler) round->next_ = handler.next;
    if (round->end_ == &handler) round->end_ = handler.next;
  }
}

}  // namespace vorn
