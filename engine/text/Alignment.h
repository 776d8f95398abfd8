// Where lines are placed in the box of a label. Labels take these as numbers, as layout files give them.
#pragma once

namespace engine {

struct TextAlignment {
    enum { Left, Centre, Right };
};

}  // namespace engine
