// Points, colours and boxes. In the world, x points to the right and y up; a larger z is farther from the camera.
#pragma once

#include "engine/standard.h"

namespace tidewake {

constexpr float PI = 3.14159265358979f;
constexpr float DEGREES = PI / 180; // one degree in radians

struct Vec2 {
    float X = 0, Y = 0;

    constexpr Vec2 operator+(Vec2 o) const { return {X + o.X, Y + o.Y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {X - o.X, Y - o.Y}; }
    constexpr Vec2 operator-() const { return {-X, -Y}; }
    constexpr Vec2 operator*(float f) const { return {X * f, Y * f}; }
    constexpr Vec2 operator*(Vec2 o) const { return {X * o.X, Y * o.Y}; }
    constexpr Vec2 operator/(float f) const { return {X / f, Y / f}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float f) { return *this = *this * f; }
    constexpr bool operator==(const Vec2&) const = default;

    constexpr float Dot(Vec2 o) const { return X * o.X + Y * o.Y; }
    float Length() const { return std::sqrt(Dot(*this)); }
    Vec2 Normalized() const {
        float l = Length();
        return l > 1e-5f ? *this / l : Vec2{};
    }
    float Angle() const { return std::atan2(Y, X) / DEGREES; } // degrees, counter-clockwise from the x axis
};

struct Vec3 {
    float X = 0, Y = 0, Z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : X(x), Y(y), Z(z) {}
    constexpr Vec3(Vec2 v, float z = 0) : X(v.X), Y(v.Y), Z(z) {}

    constexpr Vec2 XY() const { return {X, Y}; }
    constexpr Vec3 operator+(Vec3 o) const { return {X + o.X, Y + o.Y, Z + o.Z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {X - o.X, Y - o.Y, Z - o.Z}; }
    constexpr Vec3 operator-() const { return {-X, -Y, -Z}; }
    constexpr Vec3 operator*(float f) const { return {X * f, Y * f, Z * f}; }
    constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    constexpr bool operator==(const Vec3&) const = default;

    float Length() const { return std::sqrt(X * X + Y * Y + Z * Z); }
};

// Red, green, blue and alpha from 0 to 1; not premultiplied.
struct Color {
    float R = 1, G = 1, B = 1, A = 1;

    constexpr Color WithAlpha(float a) const { return {R, G, B, a}; }
    constexpr Color operator*(Color o) const { return {R * o.R, G * o.G, B * o.B, A * o.A}; }
    constexpr bool operator==(const Color&) const = default;
};

constexpr Color WHITE{1, 1, 1, 1}, BLACK{0, 0, 0, 1}, CLEAR{0, 0, 0, 0};

// A box, given by its lower left corner and its size.
struct Rect {
    float X = 0, Y = 0, Width = 0, Height = 0;

    constexpr Vec2 Center() const { return {X + Width / 2, Y + Height / 2}; }
    constexpr bool operator==(const Rect&) const = default;
};

// A box, given by its lower left and upper right corner. It is empty until something is added.
struct Bounds {
    Vec2 Min{INFINITY, INFINITY}, Max{-INFINITY, -INFINITY};

    bool IsEmpty() const { return !(Min.X <= Max.X); }
    Vec2 Size() const { return IsEmpty() ? Vec2{} : Max - Min; }
    Vec2 Center() const { return IsEmpty() ? Vec2{} : (Min + Max) / 2; }
    void Add(Vec2 p) {
        Min = {std::min(Min.X, p.X), std::min(Min.Y, p.Y)};
        Max = {std::max(Max.X, p.X), std::max(Max.Y, p.Y)};
    }
    void Add(const Bounds& o) {
        if (!o.IsEmpty()) Add(o.Min), Add(o.Max);
    }
};

constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }
constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
constexpr Vec3 Lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }
constexpr Color Lerp(Color a, Color b, float t) {
    return {Lerp(a.R, b.R, t), Lerp(a.G, b.G, t), Lerp(a.B, b.B, t), Lerp(a.A, b.A, t)};
}

}
