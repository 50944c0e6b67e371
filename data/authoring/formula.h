// Arithmetic in the cells of authored sheets, so that a curve is written down as a curve.
//
//     {round(0.7 * (Level - 1) ^ 2.6)}      names are other columns of the same row
//     {Level % 5 ? 'Bait' : 'Chest'}        texts stand in single quotes
//     {pick(Step, 2, 4, 7, 11)}             the first of the list for 1, the second for 2 …
//
// Also + - * / < > == and parentheses; round (halves to even), floor, ceil, min and max.
#pragma once

#include "engine/standard.h"

namespace tidewake {

// The value of a column of the same row; nothing when there is no such column.
using FormulaNames = std::function<std::optional<std::string>(std::string_view name)>;

// Puts the value of every {formula} of the cell in its place. Leaves the reason in the error when one cannot be read.
std::string FillFormulas(std::string_view cell, const FormulaNames& names, std::string& error);

}
