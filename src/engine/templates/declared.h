// What a file can set up: a component, an asset, or a record that needs more than settings.
#pragma once

namespace vorn {

struct Element;
class Reading;
class Settings;

class Declared {
 public:
  virtual ~Declared() = default;

  // A line for each setting and action, after the base class's; see settings.h. It does nothing
  // else. An instance of a template gets a copy of exactly these members.
  virtual void Declare(Settings& /*settings*/) {}

  // ---- While its file is read, once for all instances. Throw Mistake for what is wrong ----
  // An element within that names no setting. False if it isn't known here either.
  virtual bool ReadElement(const Element& /*element*/, Reading& /*reading*/) { return false; }
  // All settings in the file are bound: the place to check them or to work something out.
  virtual void OnRead(Reading& /*reading*/) {}

  // A clip or a tween has written to one of its settings.
  virtual void OnSettingsChanged() {}
};

// A name for a registration that no other in the same batch of sources has.
#define REGISTERED_NAME(number) REGISTERED_NAME_OF(number)
#define REGISTERED_NAME_OF(number) kRegistered##number

}  // namespace vorn
