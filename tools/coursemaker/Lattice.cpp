/*
 * Keeps one bit for each wanted point and turns the bits into triangles by halving two big ones.
 * Wanting a point also marks the coarser points it rests on, so the walk down from the big
 * triangles reaches it and both sides of a shared edge split alike. The walk shows only what was
 * wanted before it.
 */
#include "Lattice.h"

namespace Game::coursemaker {

Lattice::Lattice(int size) : side(size), bits((std::size_t(size + 1) * std::size_t(size + 1) + 63) / 64) {}

// A point between two corners of a square halves that edge; one in the middle of a square halves the diagonal whose
// ends have an even sum, counted in squares.
std::array<Lattice::Point, 2> Lattice::halved(Point p) const {
    int s = (p.x | p.y) & -(p.x | p.y);
    bool oddX = p.x & s, oddY = p.y & s;
    if (oddX && oddY) {
        int row = (p.x - s) / (2 * s) + (p.y - s) / (2 * s);
        if (row % 2 == 0) return {Point{p.x - s, p.y - s}, Point{p.x + s, p.y + s}};
        return {Point{p.x + s, p.y - s}, Point{p.x - s, p.y + s}};
    }
    if (oddX) return {Point{p.x - s, p.y}, Point{p.x + s, p.y}};
    return {Point{p.x, p.y - s}, Point{p.x, p.y + s}};
}

std::array<Lattice::Point, 2> Lattice::needs(Point p) const {
    // The lowest set bit of both coordinates gives the point's level. It needs the right-angled
    // corners of the two triangles that share its edge: (1, 1) halves (0, 0) to (2, 2) and needs
    // (2, 0) and (0, 2).
    int s = (p.x | p.y) & -(p.x | p.y);
    bool oddX = p.x & s, oddY = p.y & s;
    if (oddX && oddY) {
        int row = (p.x - s) / (2 * s) + (p.y - s) / (2 * s);
        if (row % 2) return {Point{p.x - s, p.y - s}, Point{p.x + s, p.y + s}};
        return {Point{p.x + s, p.y - s}, Point{p.x - s, p.y + s}};
    }
    if (oddX) return {Point{p.x, p.y - s}, Point{p.x, p.y + s}};
    return {Point{p.x - s, p.y}, Point{p.x + s, p.y}};
}

void Lattice::want(Point p) {
    if (p.x < 0 || p.y < 0 || p.x > side || p.y > side) return;
    if (p.x % side == 0 && p.y % side == 0) return;  // the four corners are always there
    if (has(p)) return;
    bits[index(p) / 64] |= std::uint64_t(1) << index(p) % 64;
    for (Point need : needs(p)) want(need);
}

void Lattice::each(const std::function<void(const Triangle&)>& visit) const {
    split({Point{0, 0}, Point{side, side}, Point{0, side}}, visit);
    split({Point{side, side}, Point{0, 0}, Point{side, 0}}, visit);
}

void Lattice::split(const Triangle& t, const std::function<void(const Triangle&)>& visit) const {
    Point middle{(t[0].x + t[1].x) / 2, (t[0].y + t[1].y) / 2};
    bool smallest = (t[0].x + t[1].x) % 2 || (t[0].y + t[1].y) % 2;
    if (smallest || !has(middle)) return visit(t);
    // Each old leg becomes a longest edge with the middle as its right-angled corner; this order
    // of corners keeps the turn.
    split({t[2], t[0], middle}, visit);
    split({t[1], t[2], middle}, visit);
}

}
