// The arithmetic inside { } in drawings: numbers, colours, places on the ground.
#pragma once

#include <map>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>

// A mistake in a source file, in words for its author.
struct Mistake : std::runtime_error {
    using std::runtime_error::runtime_error;
};

using Value = std::variant<double, std::string>;

std::string toText(const Value& value);  // numbers without trailing zeros
double toNumber(const Value& value);

// Names and their values. A name that isn't found here is looked up in the outer scope.
struct Scope {
    explicit Scope(const Scope* outer = nullptr) : outer(outer) {}

    const Value* find(const std::string& name) const;

    const Scope* outer;
    std::map<std::string, Value> values;
    mutable std::set<std::string> used;  // the names of `values` that `find` has found here
};

// + - * / % < > <= >= == != && || ! ?: ( ), texts in '', and these functions:
//   sin cos (degrees)  abs min max floor round (halves to the even side) sqrt pow
//   chance(n)                  0 to 1, the same for the same n
//   spaced(n)                  with its digits in groups of three: 10 000
//   pick(i, a, b, …)           a for i=0, b for i=1, …
//   mix(colour, colour, k)     between the two: the first for k=0, the second for k=1
//   lit(colour)  dark(colour)  the colour of a face in the light, and in the shade
//   at(x, y, z)                the place "left,top" of a point x and y tiles from the ground's upper corner,
//                              z pixels up; that corner is at ox, oy
Value evaluate(std::string_view expression, const Scope& scope);

// Fills each { } of a text.
std::string fill(std::string_view text, const Scope& scope);
