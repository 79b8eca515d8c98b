namespace Veyra.Match3;

/// <summary>A tile that shows when the player takes hold of it.</summary>
public interface ISelectableTile
{
    void OnTileSelected(bool _selectionOn, BaseViewData _viewData);
}
