// The reading of one asset's file: binds attributes and elements to declared settings.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/templates/action_call.h"
#include "engine/templates/element.h"

namespace vorn {

struct Setting;

class Reading {
 public:
  explicit Reading(Asset& asset) : asset_(asset) {}
  virtual ~Reading() = default;

  // Binds all of the element. Throws for what isn't declared, and for what is required and missing.
  void Read(const Element& element, Declared& declared);
  void ReadRecord(const Element& element, const Settings& settings);

  // The asset that is being read owns it from now on.
  template <std::derived_from<Asset> T>
  T& Keep(std::unique_ptr<T> inner) {
    inner->SetName(asset_.Name());
    return static_cast<T&>(*asset_.inner_.emplace_back(std::move(inner)));
  }

  // Only an object template has objects; anywhere else these are mistakes.
  virtual SceneObject& ObjectWithId(std::string_view id);
  virtual ActionCall ActionNamed(std::string_view text);

 protected:
  // All that a file says about one component, asset or record.
  struct Said {
    std::string_view name;
    FilePlace place;
    std::vector<const Attribute*> attributes;  // of two with one name the later holds
    std::vector<const Element*> elements;
    std::vector<IdScope> scopes;
  };
  static void AddTo(Said& said, const Element& element);
  void Bind(const Said& said, const Settings& settings, Declared* declared);

  virtual bool HasId(std::string_view /*id*/) const { return false; }

  IdScope scope_ = 0;  // of what is being bound

 private:
  void BindLeftOut(const Said& said, const Setting& setting);

  Asset& asset_;
};

}  // namespace vorn
