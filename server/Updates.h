// Packs tables as an update of the game: see `VersionManager`.
#pragma once

#include <string>

namespace sample {

// Writes a zip with the tables and texts in the folder `now` that differ from those in the folder `released`,
// and with their list. It may contain none: then the game returns to the tables that ship with it.
void packUpdate(const std::string& zip, const std::string& now, const std::string& released);

}  // namespace sample
