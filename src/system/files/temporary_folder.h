// An empty folder that ends with its object. What an interrupted program leaves behind goes when
// the next one makes its first.
#pragma once

#include "system/files/file_descriptor.h"
#include "system/files/folder.h"

namespace vorn {

class TemporaryFolder : public Folder {
 public:
  TemporaryFolder();
  ~TemporaryFolder();
  TemporaryFolder(const TemporaryFolder&) = delete;
  TemporaryFolder& operator=(const TemporaryFolder&) = delete;

 private:
  const FileDescriptor lock_;  // tells the others that somebody still has it
};

}  // namespace vorn
