// Where lines are placed between the left and right edges of a label. Labels take these as numbers, as layout
// files give them.
#pragma once

namespace engine {

struct TextAlignment {
    enum { Left, Centre, Right };
};

}  // namespace engine
