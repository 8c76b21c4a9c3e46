// What is asked of lists all the time and takes a pair of iterators with the standard library.
#pragma once

#include <algorithm>
#include <cstddef>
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

// An index outside the list gives the element at that end. The list is not empty.
template <class List>
auto& ElementAtClamped(List& list, std::ptrdiff_t index) {
  return list[std::clamp<std::ptrdiff_t>(index, 0, std::ssize(list) - 1)];
}

// The last before one fails the test; the first even if it fails. The list is not empty.
template <class List, class Test>
auto& GetElementAtLastPassedPredicate(List& list, Test passes) {
  const auto failed = std::find_if_not(std::begin(list), std::end(list), passes);
  return ElementAtClamped(list, failed - std::begin(list) - 1);
}

// Of two lists of pointers; `fallback` serves where `main` has a gap or has ended. Null for
// neither.
template <class List>
typename List::value_type GetFromMainOrFallback(const List& main, const List& fallback,
                                                size_t index) {
  if (index < main.size() && main[index]) return main[index];
  return index < fallback.size() ? fallback[index] : nullptr;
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
