#pragma once

#include <algorithm>
#include <vector>

namespace cc::extension {

/// Where the rows of a table lie, one behind the other. All that it keeps of a row is its end.
class TableRows {
public:
    /// What has no length is never shown.
    template<class GetLength> void read(std::ptrdiff_t count, GetLength getLength)
    {
        _ends.clear();
        _ends.reserve(count);
        double end = 0;   // in a float, a hundred thousand rows are points off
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
    /// The rows between two places, edges included.
    Range getBetween(double from, double to) const
    {
        if (getTotal() == 0) return {0, 0};
        const auto begin = std::ranges::lower_bound(_ends, from);
        const auto end = std::upper_bound(begin, _ends.end(), to);
        return {begin - _ends.begin(), std::min(end - _ends.begin() + 1, getCount())};
    }
    /// The row at a place, or -1 beside all of them.
    std::ptrdiff_t getAt(double place) const
    {
        return place >= 0 && place < getTotal() ? std::ranges::upper_bound(_ends, place) - _ends.begin() : -1;
    }

private:
    std::vector<double> _ends;
};

}
