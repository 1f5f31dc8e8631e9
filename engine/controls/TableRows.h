#pragma once

#include <algorithm>
#include <vector>

namespace cc::extension {

/// The positions of the rows of a table along the direction of scrolling. For each row, only its end is stored.
class TableRows {
public:
    /// Rows with an invalid length get the length 0 and are never shown.
    template<class GetLength> void read(std::ptrdiff_t count, GetLength getLength)
    {
        _ends.clear();
        _ends.reserve(count);
        double end = 0;   // a float would be wrong by whole points after 100,000 rows
        for (std::ptrdiff_t i = 0; i < count; ++i) {
            const double length = getLength(i);
            if (length > 0 && length < 1e9) end += length;
            _ends.push_back(end);
        }
    }

    std::ptrdiff_t getCount() const { return _ends.size(); }
    double getTotal() const { return _ends.empty() ? 0 : _ends.back(); }
    double getStart(std::ptrdiff_t index) const { return index > 0 ? _ends[index - 1] : 0; }
    double getEnd(std::ptrdiff_t index) const { return _ends[index]; }

    struct Range {
        std::ptrdiff_t begin, end;
    };
    /// The rows between two positions, including rows that only touch them.
    Range getBetween(double from, double to) const
    {
        if (getTotal() == 0) return {0, 0};
        const auto begin = std::ranges::lower_bound(_ends, from);
        const auto end = std::upper_bound(begin, _ends.end(), to);
        return {begin - _ends.begin(), std::min(end - _ends.begin() + 1, getCount())};
    }
    /// The row at a position, or -1 if there is none.
    std::ptrdiff_t getAt(double position) const
    {
        return position >= 0 && position < getTotal() ? std::ranges::upper_bound(_ends, position) - _ends.begin() : -1;
    }

private:
    std::vector<double> _ends;
};

}
