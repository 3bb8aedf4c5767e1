// Where the build has put what the tests read. No test knows the folder itself: what is compiled
// once then serves every copy of the sources.
#include "support/nvram_database.h"
#include "support/target_database.h"

const char kNvramDatabase[] = TARGET_DATABASE_FOLDER "/nvram.xml";
const char kRfDatabase[] = TARGET_DATABASE_FOLDER "/rf_messages.xml";

std::string TargetDatabasePath(int generation) {
  return TARGET_DATABASE_FOLDER "/target_" + std::to_string(generation) + ".xml";
}
