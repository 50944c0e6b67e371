// Formulas in the cells of authored sheets, so that a sheet can hold a curve instead of many numbers:
//
//     {round(0.7 * (Level - 1) ^ 2.6)}      Level is another column of the same row
//     {Level % 5 ? 'Bait' : 'Chest'}        texts are in single quotes
//     {pick(Step, 2, 4, 7, 11)}             gives 2 if Step is 1, 4 if it is 2, and so on
//
// There are also + - * / < > == and parentheses, and the functions round (halves to even), floor, ceil, min and max.
#pragma once

#include "engine/standard.h"

namespace tidewake {

// Returns the value of this column in the formula's row; nullopt if there is no such column.
using FormulaNames = std::function<std::optional<std::string>(std::string_view name)>;

// Returns the cell with each {formula} replaced by its value. If a formula is invalid, stores the reason in error.
std::string FillFormulas(std::string_view cell, const FormulaNames& names, std::string& error);

}
