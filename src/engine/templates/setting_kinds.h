// How a setting of each type is read and copied. Include settings.h, not this.
#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/assets/assets.h"
#include "engine/scene/scene.h"
#include "engine/templates/action_call.h"
#include "engine/templates/reading.h"
#include "engine/templates/setting_text.h"
#include "engine/templates/twins.h"
#include "foundation/text/split.h"

namespace vorn {

std::string PlainNameOf(const std::type_info& type);  // without its name space

// One table of functions per type, so that code without templates can handle a setting. The void
// pointers must point at a value of exactly this type; the functions don't check it.
struct SettingKind {
  const std::type_info& type;
  bool findsItsId;  // left out, it refers to the element whose id is its name
  void (*parse)(void* value, std::string_view text, Reading& reading);  // from an attribute
  void (*read)(void* value, const Element& element, Reading& reading);  // from an element
  void (*copy)(void* to, const void* from, const Twins& twins);
};

struct Setting {
  // Null if it is of another type.
  template <class T>
  T* As() const {
    // Compares the exact type, which the cast relies on: a Handle to a derived class isn't found
    // as a Handle to its base.
    return kind->type == typeid(T) ? static_cast<T*>(value) : nullptr;
  }

  std::string_view name;
  // Not owned. A write through As() changes the declared value itself.
  void* value;
  const SettingKind* kind;
  bool required;
};

template <class T>
concept WrittenAsText = requires(std::string_view text, T& value) {
  ParseSetting(text, value);
};
template <class T>
concept SettingRecord = requires(T& record, Settings& settings) {
  record.Declare(settings);
};

// Fills in for the way of writing that a type lacks, so that its kind still has both functions and
// the mistake shows when a file is read.
struct NotWrittenAsText {
  static void Parse(auto&, std::string_view text, Reading&) {
    throw Mistake("this is written as an element, not as \"" + std::string(text) + '"');
  }
};
struct NotWrittenAsElement {
  static void Read(auto&, const Element& element, Reading&) {
    throw Mistake(element.name + " is written as an attribute");
  }
};

template <class T>
struct SettingTraits : NotWrittenAsElement {
  static void Parse(T& value, std::string_view text, Reading&) { ParseSetting(text, value); }
  static void Copy(T& to, const T& from, const Twins&) { to = from; }
};

// True for a bare handle to an object or component. An asset is loaded by name, not found by id,
// and a list or an optional of handles doesn't find its id either.
template <class T>
inline constexpr bool kRefersToObject = false;
template <class T>
inline constexpr bool kRefersToObject<Handle<T>> = !std::derived_from<T, Asset>;

// An object, or the first component of its class on an object.
template <class T>
struct SettingTraits<Handle<T>> : NotWrittenAsElement {
  static void Parse(Handle<T>& handle, std::string_view id, Reading& reading) {
    // An empty text clears the reference, so a file can take back a default or a style's value.
    if (id.empty()) {
      handle = nullptr;
    } else if constexpr (std::same_as<T, SceneObject>) {
      handle = &reading.ObjectWithId(id);
    } else if (handle = reading.ObjectWithId(id).Get<T>(); !handle) {
      throw Mistake('"' + std::string(id) + "\" has no " + PlainNameOf(typeid(T)));
    }
  }
  static void Copy(Handle<T>& to, const Handle<T>& from, const Twins& twins) {
    // Not assigned as it is: twins picks what the copy refers to, whereas a handle to an asset is
    // copied unchanged.
    to = twins.Of(from.Get());
  }
};

template <std::derived_from<Asset> T>
struct SettingTraits<Handle<T>> {
  static void Parse(Handle<T>& handle, std::string_view name, Reading&) {
    handle = name.empty() ? nullptr : &Service<Assets>().Load<T>(name);
  }
  static void Read(Handle<T>& handle, const Element& element, Reading& reading) {
    using Plain = std::remove_const_t<T>;
    // Decided at compile time, as make_unique wouldn't compile for a class without a default
    // constructor.
    if constexpr (std::default_initializable<Plain>) {
      // The asset being read owns the new one, and the handle just refers to it. Keep comes before
      // ReadXml, so it has its name while it is read.
      Plain& asset = reading.Keep(std::make_unique<Plain>());
      asset.ReadXml(element);
      handle = &asset;
    } else {
      NotWrittenAsElement::Read(handle, element, reading);
    }
  }
  static void Copy(Handle<T>& to, const Handle<T>& from, const Twins&) { to = from; }
};

template <>
struct SettingTraits<ActionCall> : NotWrittenAsElement {
  static void Parse(ActionCall& call, std::string_view text, Reading& reading) {
    call = reading.ActionNamed(text);
  }
  static void Copy(ActionCall& to, const ActionCall& from, const Twins& twins) {
    to = from;
    to.target = twins.Of(to.target.Get());
  }
};

template <class T>
struct SettingTraits<std::optional<T>> {
  static void Parse(std::optional<T>& value, std::string_view text, Reading& reading) {
    SettingTraits<T>::Parse(value.emplace(), text, reading);
  }
  static void Read(std::optional<T>& value, const Element& element, Reading& reading) {
    // Keeps a value that is there, so several elements can add to an optional list, while Parse
    // starts afresh.
    SettingTraits<T>::Read(value ? *value : value.emplace(), element, reading);
  }
  static void Copy(std::optional<T>& to, const std::optional<T>& from, const Twins& twins) {
    to = from;
    // The value is adjusted in place, so the Copy of T must work with both arguments being the
    // same object.
    if (to) SettingTraits<T>::Copy(*to, *to, twins);
  }
};

// An attribute gives the whole list, "a, , c" with an empty entry. Each element adds one entry.
template <class T>
struct SettingTraits<std::vector<T>> {
  static void Parse(std::vector<T>& list, std::string_view text, Reading& reading) {
    list.clear();
    for (const std::string& entry : SplitByComma(text)) {
      list.emplace_back();
      // An empty entry keeps the default T: "a, , c" gives three entries, the second untouched.
      if (!entry.empty()) SettingTraits<T>::Parse(list.back(), entry, reading);
    }
  }
  static void Read(std::vector<T>& list, const Element& element, Reading& reading) {
    // Adds behind what is there, be it defaults or the entries of an attribute, which Bind parses
    // first.
    SettingTraits<T>::Read(list.emplace_back(), element, reading);
  }
  static void Copy(std::vector<T>& to, const std::vector<T>& from, const Twins& twins) {
    to = from;
    for (T& entry : to) SettingTraits<T>::Copy(entry, entry, twins);
  }
};

// The lambdas capture nothing and so convert to plain function pointers; each casts back to the T
// that the caller no longer knows.
template <class T>
inline constexpr SettingKind kSettingKind{
    typeid(T), kRefersToObject<T>,
    [](void* value, std::string_view text, Reading& reading) {
      SettingTraits<T>::Parse(*static_cast<T*>(value), text, reading);
    },
    [](void* value, const Element& element, Reading& reading) {
      SettingTraits<T>::Read(*static_cast<T*>(value), element, reading);
    },
    [](void* to, const void* from, const Twins& twins) {
      SettingTraits<T>::Copy(*static_cast<T*>(to), *static_cast<const T*>(from), twins);
    }};

}  // namespace vorn
