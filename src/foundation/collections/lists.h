// What is asked of lists all the time and takes a pair of iterators with the standard library.
#pragma once

#include <algorithm>
#include <iterator>
#include <utility>

namespace vorn {

template <class List, class Value>
bool Contains(const List& list, const Value& value) {
  return std::find(std::begin(list), std::end(list), value) != std::end(list);
}

// The first element that matches, or nullptr.
template <class List, class Match>
auto Find(List& list, Match match) -> decltype(&*std::begin(list)) {
  const auto found = std::find_if(std::begin(list), std::end(list), match);
  return found == std::end(list) ? nullptr : &*found;
}

// Takes out the first element that equals `value`; the rest keep their order. False if there is
// none.
template <class List, class Value>
bool RemoveFirst(List& list, const Value& value) {
  const auto found = std::find(std::begin(list), std::end(list), value);
  if (found == std::end(list)) return false;
  list.erase(found);
  return true;
}

// Puts `value` at the end, and from there ahead of each element that it comes before. Filling a
// list so sorts it in one defined way even by a comparison that is no strict order, which std::sort
// may not be given.
template <class List, class Value, class ComesBefore>
void InsertSorted(List& list, Value value, ComesBefore comesBefore) {
  auto place = list.end();
  while (place != list.begin() && comesBefore(value, place[-1])) --place;
  list.insert(place, std::move(value));
}

}  // namespace vorn
