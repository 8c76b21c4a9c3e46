// Test records for the remote log. Each is numbered.
#pragma once

namespace vorn {

void SendLogstashTest();
void SendLogstashUtf8Tests();
void SendManyLogstashTests();  // up to a hundred
void SendLargeLogstashTest();  // of 800 KB

}  // namespace vorn
