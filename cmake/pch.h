// What nearly every file needs of the libraries, compiled once for all of them.

// Leaves out the mathematical special functions, such as Bessel's: each file would compile them again.
#define _GLIBCXX_BITS_SPECFUN_H 1

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstring>
#include <deque>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <variant>
#include <vector>

#include <tinyxml2.h>
