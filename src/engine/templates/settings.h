// What a class lets a template set and call:
//
//   void ShopCell::Declare(Settings& settings) {
//     Component::Declare(settings);
//     settings.Require("title", title_);  // a Handle<Label>: the element whose id is "title"
//     settings.Add("fadeSeconds", fadeSeconds_);
//     settings.Action("BuyClicked", this, &ShopCell::BuyClicked);
//   }
//   REGISTER_COMPONENT(ShopCell);
//
// A setting is a value of setting_text.h; a Handle to an object or component of the same template
// (by id) or to an asset (by name, or written in place); an ActionCall; a record, which is a struct
// with a Declare of its own; or a std::optional or std::vector of one of these.
#pragma once

#include <any>
#include <concepts>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/templates/component_class.h"
#include "engine/templates/setting_kinds.h"

namespace vorn {

class Settings {
 public:
  // The names are literals.
  template <class T>
  void Add(std::string_view name, T& value) {
    all_.push_back({name, &value, &kSettingKind<T>, false});
  }
  // A template that leaves it out doesn't load.
  template <class T>
  void Require(std::string_view name, T& value) {
    all_.push_back({name, &value, &kSettingKind<T>, true});
  }

  // A member function with at most one argument. A text is parsed for one of another type.
  template <class Owner, std::derived_from<Owner> Self, class Result, class... Argument>
  requires(sizeof...(Argument) <= 1) void Action(std::string_view name, Self* self,
                                                 Result (Owner::*function)(Argument...)) {
    if (name != wantedAction_) return;
    action_ = [=]([[maybe_unused]] const std::any& argument) {
      (self->*function)(ArgumentAs<std::decay_t<Argument>>(argument)...);
    };
  }

  // ---- For the engine ----
  template <class T>
  static Settings Of(T& declared) {
    constexpr size_t kMostOfAWidget = 40;
    Settings settings;
    settings.all_.reserve(kMostOfAWidget);
    declared.Declare(settings);
    return settings;
  }
  const std::vector<Setting>& All() const { return all_; }
  const Setting* Find(std::string_view name) const;

  using Call = std::function<void(const std::any&)>;
  static Call FindAction(Declared& declared, std::string_view name);  // empty if there is none

  // The declared members of `from` into `to`, which is of the same class.
  static void Copy(const Settings& from, const Settings& to, const Twins& twins);

 private:
  template <class T>
  static T ArgumentAs(const std::any& argument) {
    if (const T* same = std::any_cast<T>(&argument)) return *same;
    if constexpr (WrittenAsText<T>) {
      if (const auto* text = std::any_cast<std::string>(&argument)) return Parsed<T>(*text);
    }
    throw Mistake("the action takes a " + PlainNameOf(typeid(T)));
  }

  std::vector<Setting> all_;
  std::string_view wantedAction_;
  Call action_;
};

template <SettingRecord T>
struct SettingTraits<T> : NotWrittenAsText {
  static void Read(T& record, const Element& element, Reading& reading) {
    if constexpr (std::derived_from<T, Declared>) {
      reading.Read(element, record);
    } else {
      reading.ReadRecord(element, Settings::Of(record));
    }
  }
  static void Copy(T& to, const T& from, const Twins& twins) {
    to = from;
    const Settings settings = Settings::Of(to);
    Settings::Copy(settings, settings, twins);
  }
};

}  // namespace vorn
