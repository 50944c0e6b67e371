#include "data/authoring/formula.h"

#include <charconv>
#include <stdexcept>

namespace tidewake {

namespace {

using Fault = std::runtime_error;

struct Value {
    std::string Text;
    double Number = 0;
    bool IsNumber = false;
};

Value ValueOf(double number) {
    number = std::round(number * 1e9) / 1e9; // 2.58 and not 2.5800000000000001
    if (!std::isfinite(number)) throw Fault("the result is not a number");
    char buffer[32];
    return {std::string(buffer, std::to_chars(buffer, buffer + sizeof buffer, number + 0.0).ptr), number, true};
}

Value ValueOf(std::string text) {
    double number = 0;
    auto end = std::from_chars(text.data(), text.data() + text.size(), number).ptr;
    bool isNumber = !text.empty() && end == text.data() + text.size() && std::isfinite(number); // "nan" counts as text
    return {std::move(text), number, isNumber};
}

// A recursive descent parser with one function per level of precedence, from the lowest to the highest.
class Parser {
public:
    Parser(std::string_view text, const FormulaNames& names) : _text(text), _names(names) {}

    Value Read() {
        Value value = Choice();
        if (Peek()) throw Fault("unexpected '" + std::string(_text.substr(_at)) + "'");
        return value;
    }

private:
    Value Choice() {
        Value condition = Comparison();
        if (!Take("?")) return condition;
        Value yes = Choice();
        Expect(":");
        Value no = Choice();
        return Number(condition) != 0 ? yes : no;
    }

    Value Comparison() {
        Value left = Sum();
        if (Take("==")) return ValueOf(double(left.Text == Sum().Text));
        if (Take("<")) return ValueOf(double(Number(left) < Number(Sum())));
        if (Take(">")) return ValueOf(double(Number(left) > Number(Sum())));
        return left;
    }

    Value Sum() {
        Value left = Product();
        while (true) {
            if (Take("+"))
                left = ValueOf(Number(left) + Number(Product()));
            else if (Take("-"))
                left = ValueOf(Number(left) - Number(Product()));
            else
                return left;
        }
    }

    Value Product() {
        Value left = Power();
        while (true) {
            if (Take("*"))
                left = ValueOf(Number(left) * Number(Power()));
            else if (Take("/"))
                left = ValueOf(Number(left) / Number(Power()));
            else if (Take("%"))
                left = ValueOf(std::fmod(Number(left), Number(Power())));
            else
                return left;
        }
    }

    Value Power() {
        if (Take("-")) return ValueOf(-Number(Power()));
        Value base = Single();
        return Take("^") ? ValueOf(std::pow(Number(base), Number(Power()))) : base;
    }

    Value Single() {
        if (Take("(")) {
            Value value = Choice();
            Expect(")");
            return value;
        }
        if (Take("'")) {
            size_t end = std::min(_text.find('\'', _at), _text.size());
            Value text{std::string(_text.substr(_at, end - _at))};
            _at = end;
            Expect("'");
            return text;
        }
        size_t start = (Peek(), _at);
        while (_at < _text.size() && (std::isalnum(uint8_t(_text[_at])) || _text[_at] == '_' || _text[_at] == '.'))
            ++_at;
        std::string word(_text.substr(start, _at - start));
        if (word.empty()) throw Fault("a value is missing");
        if (std::isdigit(uint8_t(word[0]))) {
            Value number = ValueOf(word);
            if (!number.IsNumber) throw Fault("'" + word + "' is not a number");
            return number;
        }
        if (Take("(")) return Call(word);
        if (auto value = _names(word)) return ValueOf(*value);
        throw Fault("there is no column '" + word + "'");
    }

    Value Call(const std::string& function) {
        std::vector<Value> values;
        do values.push_back(Choice());
        while (Take(","));
        Expect(")");
        if (function == "pick") {
            double place = Number(values[0]);
            if (place < 1 || place >= double(values.size())) throw Fault("pick has no item " + values[0].Text);
            return values[size_t(place)];
        }
        double first = Number(values[0]);
        if (function == "round") return ValueOf(std::nearbyint(first));
        if (function == "floor") return ValueOf(std::floor(first));
        if (function == "ceil") return ValueOf(std::ceil(first));
        if (function != "min" && function != "max") throw Fault("there is no function '" + function + "'");
        for (const Value& value : values)
            first = function == "min" ? std::min(first, Number(value)) : std::max(first, Number(value));
        return ValueOf(first);
    }

    static double Number(const Value& value) {
        if (!value.IsNumber) throw Fault("'" + value.Text + "' is not a number");
        return value.Number;
    }

    char Peek() {
        while (_at < _text.size() && _text[_at] == ' ') ++_at;
        return _at < _text.size() ? _text[_at] : '\0';
    }

    bool Take(std::string_view sign) {
        Peek();
        if (_text.substr(_at, sign.size()) != sign) return false;
        _at += sign.size();
        return true;
    }

    void Expect(std::string_view sign) {
        if (!Take(sign)) throw Fault("'" + std::string(sign) + "' is missing");
    }

    std::string_view _text;
    const FormulaNames& _names;
    size_t _at = 0;
};

}

std::string FillFormulas(std::string_view cell, const FormulaNames& names, std::string& error) {
    std::string filled;
    for (size_t open; (open = cell.find('{')) != cell.npos;) {
        size_t close = cell.find('}', open);
        filled += cell.substr(0, open);
        try {
            if (close == cell.npos) throw Fault("'}' is missing");
            filled += Parser(cell.substr(open + 1, close - open - 1), names).Read().Text;
        } catch (const Fault& fault) {
            error = fault.what();
            return filled;
        }
        cell.remove_prefix(close + 1);
    }
    return filled += cell;
}

}
